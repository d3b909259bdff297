#pragma once

void DrawDebugLines();  // with the view that is in use
