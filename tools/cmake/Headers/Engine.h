#pragma once

#include "Engine/Classes/Class.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Objects/Component.h"
#include "Engine/Objects/Entity.h"
#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Tools/Reactive/Property.h"
#include "tools/cmake/Headers/Standard.h"
