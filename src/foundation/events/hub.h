// How the parts of the game tell each other what happened. Each part has a hub, `EventManager` in a namespace of its own,
// that names its events once:
//
//     EVENT(CurrencyChange, LocalCurrencyType, double);
//
//     using namespace Quenbrel::Common;
//     subscriptions.Add(EventManager::OnCurrencyChange, Bind<&FuelUI::OnCurrencyChange>(this));    // to hear of it
//     EventManager::CurrencyChange(LocalCurrencyType::CASH, -100);                                 // to tell
//
// Hubs hold no state of the game and forget nobody: who joined leaves again, as a rule when it is disabled. Listeners of
// components that have ended drop out by themselves. A listener that throws ends the call, and its error reaches the teller.
#pragma once

#include "engine/events/event.h"

// Made before everything else and never destroyed, so that code can listen from its very start to its very end.
#define HUB [[clang::no_destroy]] inline constinit

// An event whose two names differ by more than "On".
#define EVENT_AS(Heard, Told, ...) HUB Event<__VA_ARGS__> Heard, &Told = Heard
#define EVENT(Name, ...) EVENT_AS(On##Name, Name, __VA_ARGS__)
// A question that one part of the game answers; where nobody does, the answer is the empty value.
#define QUERY(Name, ...) HUB Query<__VA_ARGS__> On##Name, &Name = On##Name
