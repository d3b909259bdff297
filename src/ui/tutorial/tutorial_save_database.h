#pragma once

#include "ui/tutorial/graphs/step_graph.h"

// Which tutorials the player has completed, and what they remember.
class TutorialSaveDatabase_SO : public SaveableDatabaseRootOnly<TutorialStepGraph> {};
