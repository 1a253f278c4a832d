#pragma once

#include "platform/runtime/date_time.h"
#include "platform/runtime/event.h"

class TXQuery;
struct EmployeeMonth;

// A wrong transfer is put right by deleting its new card, which leaves the leave and the debts that it had taken. The
// old card must still show the exit.
void RestoreLeaveAndDebts(const EmployeeMonth& oldCard);

// An employee leaves one company, or one number, of the group and goes on in another without a break. The old record is
// closed; the new one gets his card, family, papers, debts, month and the year's tax bases. Set the fields, then call
// Transfer; they keep their values for the next employee, also those that the user's answers have changed.
class TBordroTransferObj {
public:
    using TOnStatusChange = Event<const QString& /*Status*/>;

    // The current company's row.
    explicit TBordroTransferObj(TXQuery& GenelQuery);

    QString EskiIsyeri, EskiSicil;
    TDateTime CikisTarihi = 0;  // the last day of the company's month
    QString AyrilisKodu, AyrilisNedeni;
    QString CalismaBknCikisNedenKod;  // the labour ministry's
    QString YeniIsyeri, YeniSicil;
    TDateTime GirisTarihi = 0;  // the day after
    bool HakEdilenIzinAktar = false;
    bool IlkIsyeriOlarakBelirle = false;  // the new record counts as his first
    // The user is asked for the three that follow, where they matter.
    bool KullaniciOnayIste = false;
    bool MevcutPersoneleKartAcilmasin = true;  // a closed record under the new number is used again
    bool AylarFarkliysaIslemiDurdur = true;
    bool CikistaPuantajCikisaGoreAyarla = true;

    TOnStatusChange OnStatusChange;  // as each stage begins

    void Clear();
    // Raises a warning for what is refused. False when nothing was done because the record under the new number shall
    // not be used. Without a transaction of its own it needs the caller's; who rolls that back calls
    // ZelSessionAyarla afterwards, since the failure may have come while the database worked for the other company.
    [[nodiscard]] bool Transfer(bool withTransaction);

private:
    void CheckCompanies() const;
    void CheckMonths();
    bool MayReuseCard();
    bool AskUserOr(const QString& question, bool unaskedAnswer) const;

    TXQuery* FGenelQuery;
};
