// The physics library, and its values as ours. Its formulas are the same in our left-handed frame: nothing is mirrored.
#pragma once

#include <btBulletDynamicsCommon.h>

#include "engine/animation/pose.h"
#include "engine/math/shapes.h"

inline btVector3 ToBullet(Vector3 v) { return {v.x, v.y, v.z}; }
inline btQuaternion ToBullet(Quaternion q) { return {q.x, q.y, q.z, q.w}; }
inline Vector3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline Quaternion FromBullet(const btQuaternion& q) { return {q.x(), q.y(), q.z(), q.w()}; }

inline btTransform ToBullet(const Pose& pose) { return btTransform(ToBullet(pose.rotation), ToBullet(pose.position)); }
inline Pose FromBullet(const btTransform& place) { return {FromBullet(place.getOrigin()), FromBullet(place.getRotation())}; }
