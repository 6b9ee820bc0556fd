#include "../src/Precompiled.h"
#include "support/GameTest.h"

#include <gtest/gtest.h>
