#pragma once

#include <optional>

#include "platform/runtime/text.h"

class TDataSet;

// The number under which the social security institution knows a workplace. Each part is cut to its width.
struct WorkplaceNumber {
    // Of any row that has the company's columns. One without the subcontractor's has none.
    explicit WorkplaceNumber(const TDataSet& company);

    QString sector;         // 1 character
    QString trade;          // 4
    QString unit;           // 4: the institution's new office and its old one
    QString file;           // 7
    QString province;       // 3
    QString district;       // 2
    QString check;          // 2
    QString subcontractor;  // 3

    // The first six parts, as the electronic declarations have them: 21 characters when all are filled in.
    QString Registry() const;
    QString RegistryWithCheckDigits() const { return Registry() + check; }
    // For the 26 boxes of a printed form: each part stands at the right of its own.
    QString TextForBoxes(QChar subcontractorFill = u' ') const;
};

// With which a workplace logs in at the institution. Never logged or shown.
struct PortalCredentials {
    QString userName;
    QString workplaceCode;
    QString systemPassword;
    QString workplacePassword;
};
// What the company's card holds, whether complete or not: the online commands are offered when there is any.
QString PortalCredentialsText(const QString& company);
// Nothing unless the text is exactly four words.
std::optional<PortalCredentials> ParsePortalCredentials(const QString& text);
