/*
 * Describes the tutorial save database entirely through its base class.
 */
#include "ui/tutorial/tutorial_save_database.h"

DESCRIBE(TutorialSaveDatabase_SO) { Base<SaveableDatabaseRootOnly<TutorialStepGraph>>(); }
