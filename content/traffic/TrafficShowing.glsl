// What TrafficCarShowing tells: how much of the vehicle is there, and whether it brakes.
#ifdef VERTEX
vec2 VehicleState() { return vec2(1.0 - float(UserValue() & 255u) / 255.0, float(UserValue() >> 8 & 1u)); }
#endif
