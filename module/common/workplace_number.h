#pragma once

#include <optional>

#include "platform/runtime/text.h"

class TDataSet;

// The number of a workplace at SGK, the social security institution. Each part is cut to its width.
struct WorkplaceNumber {
    // `company` is any row with the company's columns. Without the column TASERON there is no subcontractor.
    explicit WorkplaceNumber(const TDataSet& company);

    QString sector;         // 1 character
    QString trade;          // 4
    QString unit;           // 4: SGK's new office and its old one
    QString file;           // 7
    QString province;       // 3
    QString district;       // 2
    QString check;          // 2
    QString subcontractor;  // 3

    // The first six parts, as the electronic declarations have them: 21 characters when all are filled in.
    QString Registry() const;
    QString RegistryWithCheckDigits() const { return Registry() + check; }
    // For the 26 boxes of a printed form: each part is aligned to the right of its own boxes.
    QString TextForBoxes(QChar subcontractorFill = u' ') const;
};

// The credentials with which a workplace logs in at SGK. Never log or show them.
struct PortalCredentials {
    QString userName;
    QString workplaceCode;
    QString systemPassword;
    QString workplacePassword;
};
// The credentials as the company's card has them, complete or not. Online commands are offered when there are any.
QString PortalCredentialsText(const QString& company);
// Returns nothing unless the text has exactly four words.
std::optional<PortalCredentials> ParsePortalCredentials(const QString& text);
