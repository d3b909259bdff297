// Car bodies.
@name Quenbrel/Car/Car Paint
@include CarPaint
