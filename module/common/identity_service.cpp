#include "module/common/identity_service.h"

std::function<IdentityAnswer(const IdentityQuestion&)> IdentityService;
