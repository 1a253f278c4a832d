#pragma once

#include <memory>

#include "module/pension/participations.h"

class TDataSet;

enum PensionReportKind { StatusQuery = 1, Collection = 2 };

// What the clerk has asked of the report.
struct PensionReportOptions {
    PensionReportKind RRapTipi = StatusQuery;
    YearMonth period;
    QString RSigortaSirket;  // empty for all
    int RBanka = 0;          // which of the employee's four accounts
    bool Skum = false;
    // Of a collection.
    bool isAdditional = false;
    QStringList RKesList;
    bool Rayici = false;
    TDateTime ROdemeTar = 0;
    // Of the documents.
    QString RFileName;             // empty for none
    bool FOncekiJSONData = false;  // those of the same name are deleted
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
    TDateTime startOfPreviousPeriod = 0;  // of a period that ended the day before, for a change of contribution
    double amount = 0, baseRate = 0;

    bool IsReportedAsEnded(YearMonth period) const;
    bool IsNew(YearMonth period) const;
};

// What one pension company is told about one company under one contract. It is stored for the outside program, which
// sends it.
class PensionRequest {
public:
    PensionRequest(const PensionReportOptions& options, const TDataSet& Sirket, QString contract);
    ~PensionRequest();

    // Gives what the report says of him: that he is in the document, or what keeps him out.
    QString Enter(const ReportedParticipant& participant);
    // In the place of the earlier ones, where that was asked for.
    void Store() const;

private:
    struct Document;

    const PensionReportOptions& options_;
    const QString company_, taxNumber_, workplace_, contract_;
    std::unique_ptr<Document> JsonData;  // none until somebody is to be entered
};

// Asks what is to become of the stored documents of that name, for that range of companies. Aborts when the clerk won't
// go on; true when they are to be deleted.
bool AgreesToDeleteStoredRequests(const QString& name, const QString& firstCompany, const QString& lastCompany);
