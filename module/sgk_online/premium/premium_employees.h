#pragma once

#include "module/sgk_online/premium/premium_options.h"

// Who stands on a premium document.

// The cards that the options allow. It ends in a condition, to which the clerk's own restrictions are added.
QString PremiumSelectionSql(const PremiumOptions& options);
// Of that selection those who are insured in the month, in the document's order: all columns of the employee-month,
// the card's, and BELGE and KANUN, under which he is registered.
QString PremiumEmployeesSql(const PremiumOptions& options, const QString& selection);

// The kinds for all branches of insurance with an addition to the service.
inline const QStringList NotionalServiceDocumentKinds = {u"29"_s, u"32"_s, u"35"_s};

char EngineLetterOf(WorkKind work);  // as the engine knows it
