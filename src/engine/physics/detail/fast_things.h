// At 300 km/h a car moves 1.7 m in a step: through a barrier, or over a checkpoint, if only its places counted.
#pragma once

class PhysicsWorld;

// s until a body with continuous detection has just got into something that it would else get deep into; at most `seconds`.
// The step is cut there, so that the solver finds it on the surface, and what it only passes by does not touch it.
float TimeToNextImpact(const PhysicsWorld& world, float seconds);

// Tells the world's encounters of the triggers that something has entered and left again within the step just made.
void FindCrossedTriggers(PhysicsWorld& world);
