#include "catalogue/bundles/bundle_manager.h"
