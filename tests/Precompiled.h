#include "../src/Precompiled.h"

#include <gtest/gtest.h>
