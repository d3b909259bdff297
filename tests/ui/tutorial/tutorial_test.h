// A test in the main menu, with tutorials of its own that are written as content is.
#pragma once

#include "app/boot/reference_manager_global.h"
#include "engine/assets/content.h"
#include "foundation/holders/global_variables_holder.h"
#include "support/menu_test.h"
#include "ui/tutorial/graphs/group_graph.h"
#include "ui/tutorial/tutorial_manager.h"

class TutorialTest : public MenuTest {
protected:
    // Steps of the main menu; each needs an "id".
    static Ref<TutorialGroupNode> Group(const std::string& name, std::string_view steps) {
        Json nodes = Json::Parse("[" + std::string(steps) + "]");
        for (Json& node : nodes.Items()) {
            node.Set("kind", "TutorialStepNode");
            if (!node.Has("activeScenes")) node.Set("activeScenes", Json::Array{"MainMenu"});
        }
        const auto group = New<TutorialGroupNode>();
        group->id = name;
        group->stepGraph = MakeContent(Json::MakeObject({{"kind", "TutorialStepGraph"}, {"id", name}, {"nodeList", nodes}}), name)
                               .As<TutorialStepGraph>();
        return group;
    }
    // One step with these actions, which ends when these conditions hold.
    static Ref<TutorialGroupNode> Waiting(const std::string& conditions, const std::string& actions = {}) {
        return Group("Waiting", R"({ "id": "wait", "tutorialStepActions": [)" + actions +
                                    R"(], "nextNodes": [{ "to": "#end", "conditions": [)" + conditions +
                                    R"(] }] }, { "id": "end" })");
    }
    static Ref<TutorialGroupNode> Begin(const Ref<TutorialGroupNode>& group) {
        Manager().AddAgain(group);
        RunFrames();
        return group;
    }
    static TutorialManager& Manager() { return *ReferenceManager_Global::Instance()->tutorialManager; }
    static const std::string& Holder() { return GlobalVariablesHolder_SO::Instance()->ActiveTutorialGroup; }
};
