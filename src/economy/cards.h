// What rewards hand out: so many of something.
#pragma once

#include "engine/core/object.h"

class CarDatabase_SO;
class UserProfileAvatar;
class UserProfileAvatarFrame;

class Card : public Object {
public:
    int count = 1;
    virtual int Count() const { return count; }
};
template <class T>
class CardOf : public Card {
public:
    Ref<T> cardObject;
    const Ref<T>& CardObject() const { return cardObject; }
};
class CarCard : public CardOf<CarDatabase_SO> {};
class AvatarCard : public CardOf<UserProfileAvatar> {};
class AvatarFrameCard : public CardOf<UserProfileAvatarFrame> {};
