#pragma once

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Fields/Fields.h"
#include "Orvane.Framework/Replication/CompositeData.h"
#include "Orvane.Framework/Replication/PrimitiveData.h"
#include "Orvane.Framework/Results/Either.h"
#include "tools/cmake/Headers/Standard.h"
