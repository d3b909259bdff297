/*
 * Describes the settings for ghost recording and the holder that carries them.
 */
#include "race/ghost/ghost_record_remote_config.h"

DESCRIBE(GhostRecordRemoteConfig) {
    FIELD(isGhostRecordActive);
    FIELD(ghostRecordRatio);
}
DESCRIBE(RemoteConfig_GhostRecordRemoteConfig_SO) { Base<RemoteConfig_Class_SO<GhostRecordRemoteConfig>>(); }
