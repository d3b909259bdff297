// The twin of Lit for the glass and chrome of the player's car.
@include Scene
@include CarReflection
#define ALSO_AT_VERTEX TellReflection();
@include LitSurface
