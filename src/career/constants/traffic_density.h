#pragma once

// How full the road is. The numbers stand in content, and are not in the order of fullness.
enum class TrafficDensity { Low, Medium, High, LowMedium, MediumHigh };
