// Unmarks what also stands before its face.
@queue 3051
@include CarLights

@pass Main
@stencil unmark
@include StencilCard
