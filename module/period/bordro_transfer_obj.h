#pragma once

#include "platform/runtime/date_time.h"
#include "platform/runtime/event.h"

class TXQuery;
struct EmployeeMonth;

// When the new card of a wrong transfer has been deleted, gives the old card back the leave and the debts that had
// moved with it.
void RestoreLeaveAndDebts(const EmployeeMonth& oldCard);

// Transfers an employee to another company of the group, or to another employee number, where his service continues.
// Records his exit on the old card and copies card, family, documents, debts, employee month and the year's tax bases
// to the new one. Set the fields, then call Transfer. They keep their values for the next employee, including those
// that the user's answers have changed.
class TBordroTransferObj {
public:
    using TOnStatusChange = Event<const QString& /*Status*/>;

    // `GenelQuery` stands on the current company's row.
    explicit TBordroTransferObj(TXQuery& GenelQuery);

    QString EskiIsyeri, EskiSicil;
    TDateTime CikisTarihi = 0;  // by default, the last day of the company's current month
    QString AyrilisKodu, AyrilisNedeni;
    QString CalismaBknCikisNedenKod;  // the labour ministry's code for the reason of the exit
    QString YeniIsyeri, YeniSicil;
    TDateTime GirisTarihi = 0;  // by default, the day after the exit
    bool HakEdilenIzinAktar = false;
    bool IlkIsyeriOlarakBelirle = false;  // the new card counts as the employee's first
    // Whether the user is asked for the next three values, where they matter.
    bool KullaniciOnayIste = false;
    bool MevcutPersoneleKartAcilmasin = true;  // reuse an existing card under the new number, if it has an exit date
    bool AylarFarkliysaIslemiDurdur = true;
    bool CikistaPuantajCikisaGoreAyarla = true;

    TOnStatusChange OnStatusChange;  // called when a stage of the transfer begins

    void Clear();
    // Raises a warning when the transfer is refused. Returns false, with nothing changed, when an existing card under
    // the new number may not be reused or the user doesn't confirm the transfer of a leaver. Without `withTransaction`
    // the caller must have a transaction. After rolling that back, call ZelSessionAyarla, since the database may still
    // be set to the other company.
    [[nodiscard]] bool Transfer(bool withTransaction);

private:
    void CheckCompanies() const;
    void CheckMonths();
    bool MayReuseCard();
    bool AskUserOr(const QString& question, bool unaskedAnswer) const;

    TXQuery* FGenelQuery;
};
