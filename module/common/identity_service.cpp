/*
 * Holds the two replaceable functions through which identity data is requested.
 */
#include "module/common/identity_service.h"

std::function<IdentityAnswer(const IdentityQuestion&)> IdentityService;
std::function<std::optional<IdentityRecord>(const QString&, qint64)> IdentityRecordService;
