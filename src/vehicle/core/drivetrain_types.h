#pragma once

enum class DifferentialType { Open, Limited, FullLocked, Direct };
enum class GearState { Park, InReverseGear, Neutral, InForwardGear };
enum class TransmissionType { Manual, Automatic, Automatic_DNRP };
enum class SemiAutomaticDNRPGear { D, N, R, P };  // the selector of Automatic_DNRP
