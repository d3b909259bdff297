// Marks what stands before the inside of a flashed car.
@queue 3050
@include CarLights

@pass Main
@stencil mark
@include StencilCard
