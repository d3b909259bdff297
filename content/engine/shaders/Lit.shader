// Any solid surface.
@include Scene
@include LitSurface
