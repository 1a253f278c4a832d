#pragma once

#include <memory>

#include "module/pension/participations.h"

class TDataSet;

enum PensionReportKind { StatusQuery = 1, Collection = 2 };

// The options that the clerk has chosen for the report.
struct PensionReportOptions {
    PensionReportKind RRapTipi = StatusQuery;
    YearMonth period;
    QString RSigortaSirket;  // empty for all
    int RBanka = 0;          // which of the employee's four accounts
    bool Skum = false;
    // These are only used for a collection.
    bool isAdditional = false;
    QStringList RKesList;
    bool Rayici = false;
    TDateTime ROdemeTar = 0;
    // These are only used for the documents.
    QString RFileName;             // the documents' name; empty to create none
    bool FOncekiJSONData = false;  // deletes earlier documents of the same name
};

// An employee in the month, with the one participation that counts for it.
struct ReportedParticipant {
    QString employee, name, surname, identity;
    TDateTime birth = 0;
    QString phone, mail, iban;
    int fund = 0;
    double rate = 0;  // 0 for a fixed amount
    TDateTime start = 0, end = 0;
    EndReason reason = NotEnded;
    TDateTime startOfPreviousPeriod = 0;  // set if this period only continues one with another contribution
    double amount = 0, baseRate = 0;

    bool IsReportedAsEnded(YearMonth period) const;
    bool IsNew(YearMonth period) const;
};

// The document for a pension company about one company's participants under one contract. It is stored in the database,
// and the external program sends it.
class PensionRequest {
public:
    PensionRequest(const PensionReportOptions& options, const TDataSet& Sirket, QString contract);
    ~PensionRequest();

    // Adds a participant to the document. Returns the text for the report: that he was added, or why he can't be.
    QString Enter(const ReportedParticipant& participant);
    // Stores the document. If the clerk has chosen so, earlier documents of the same name are deleted.
    void Store() const;

private:
    struct Document;

    const PensionReportOptions& options_;
    const QString company_, taxNumber_, workplace_, contract_;
    std::unique_ptr<Document> JsonData;  // null until there is a participant to add
};

// Asks what to do with the stored documents of that name, for that range of companies. Aborts if the clerk doesn't want
// to go on. Returns true if they are to be deleted.
bool AgreesToDeleteStoredRequests(const QString& name, const QString& firstCompany, const QString& lastCompany);
