#include "services/ads/ad_test_data.h"

DESCRIBE(AMRABTestData) {
    Field("TestId", &AMRABTestData::TestId);
    Field("GroupId", &AMRABTestData::GroupId);
}
DESCRIBE(RemoteConfig_AMRABTestData_SO) { Base<RemoteConfig_Class_SO<AMRABTestData>>(); }
