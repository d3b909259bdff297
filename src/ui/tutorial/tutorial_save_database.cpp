#include "ui/tutorial/tutorial_save_database.h"

DESCRIBE(TutorialStepGraph) {
    Field("IsCompleted", &TutorialStepGraph::IsCompleted).Saved("c");
    Field("IsDynamic", &TutorialStepGraph::saveData).Saved("d");  // where other items tell that they were made at run time
    std::string (TutorialStepGraph::*identity)() const = &TutorialStepGraph::ID;
    MatchedBy("id", identity, "");
}
DESCRIBE(TutorialSaveDatabase_SO) { Base<SaveableDatabaseRootOnly<TutorialStepGraph>>(); }
