#pragma once

#include "foundation/holders/remote_config.h"

// How many of the races are recorded for others to race against.
class GhostRecordRemoteConfig : public Object {
public:
    bool isGhostRecordActive = false;
    float ghostRecordRatio = 0;  // 0 to 1
};
class RemoteConfig_GhostRecordRemoteConfig_SO : public RemoteConfig_Class_SO<GhostRecordRemoteConfig> {};
