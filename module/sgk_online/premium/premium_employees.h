#pragma once

#include "module/sgk_online/premium/premium_options.h"

// Selects the employees for a premium document.

// Selects the cards that fit the options. The statement ends in a condition, so the clerk's own restrictions can be
// appended.
QString PremiumSelectionSql(const PremiumOptions& options);
// Selects the insured employees of that selection, in the order of the document. The rows have all columns of the
// employee's month, some of his card, and his document kind and law as BELGE and KANUN.
QString PremiumEmployeesSql(const PremiumOptions& options, const QString& selection);

// Document kinds that are insured in all branches and earn additional service time.
inline const QStringList NotionalServiceDocumentKinds = {u"29"_s, u"32"_s, u"35"_s};

char EngineLetterOf(WorkKind work);  // the letter by which the engine names the kind of work
