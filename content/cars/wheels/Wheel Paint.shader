// Rims and calipers in a paint that the player has mixed.
@name Quenbrel/Car/Wheel Paint
@property float _UseNormalMap 0
@property float _OutboardExplicit 0
@property float _ReceiveShadowsOff 0
@include CarPaint
