#pragma once

#include "foundation/holders/remote_config.h"

// The test of advertisements that this device takes part in.
class AMRABTestData : public Object {
public:
    std::string TestId, GroupId;
};
class RemoteConfig_AMRABTestData_SO : public RemoteConfig_Class_SO<AMRABTestData> {};
