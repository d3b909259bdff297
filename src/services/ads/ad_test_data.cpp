#include "services/ads/ad_test_data.h"

DESCRIBE(AMRABTestData) {
    FIELD(TestId);
    FIELD(GroupId);
}
DESCRIBE(RemoteConfig_AMRABTestData_SO) { Base<RemoteConfig_Class_SO<AMRABTestData>>(); }
