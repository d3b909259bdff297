#pragma once

#include "ui/framework/core/element_base.h"

class Label;

// How far the player is in all chapters together: "12/140".
class StarProgressUI : public ElementBase {
public:
    Ref<Label> valueText;

    void OnEnableInit() override;
};
