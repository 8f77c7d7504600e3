#include "tests/support/PackedContent.h"
