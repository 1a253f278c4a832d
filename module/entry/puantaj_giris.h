#pragma once

#include "module/common/bordro_global_queries.h"
#include "module/common/payroll_items.h"
#include "module/engine/calculation/puantaj_record.h"

enum TPuantajGirisTipi { pgtKazanc, pgtYardim, pgtKesinti };
using TBrut2NetEvent = std::function<void()>;

// One payroll line of an employee in the company's current month, for code without a form: name the line, set its
// values, call one operation and read the values back. Nothing is kept between two calls.
class TPuantajGiris {
public:
    TPuantajGiris();

    bool WithTransaction = true;     // off for callers that have their own transaction
    bool OnlyDeductedDebts = false;  // KesintiHesapla skips debts without an amount on this month's payroll line
    QString Isyeri;                  // the session's company
    QString SicilNo;
    TPuantajGirisTipi Tip = pgtKazanc;
    quint8 SiraNo = 0;  // the item's number; 0 for none
    double Deger = 0;
    double Tutar = 0;
    double NetTutar = 0;

    // Clears all but the company, to begin another line.
    void Temizle();
    // Calculates the amounts from Deger. Nothing is stored.
    void TutarHesaplat(const TBordroGlobalQueries& GlobalQueries);
    // Stores the three values in the line, and creates it if it is missing.
    void PuantajSakla(const TXQuery& xqPerGenel);
    // Returns the gross amount that pays NetTutar, or 0 when the employee's wage code has no such item. `Guncelle` also
    // stores it.
    double TekBrutlestir(const TBordroGlobalQueries& GlobalQueries, bool Guncelle);
    // Grosses up all lines of the employee-month that were agreed as net amounts, and stores them.
    void TumBrutlestir(const TBordroGlobalQueries& GlobalQueries);
    // Writes this month's instalments of the employee's debts into his deduction lines: of all debts or, with
    // `SiraNoKullan`, only into line SiraNo. `PJ` is a copy to calculate in; `Brut2NetEvent` tells a caller that shows
    // the month to calculate it again.
    void KesintiHesapla(const TBordroGlobalQueries& GlobalQueries, puantaj_record PJ = {},
                        const TBrut2NetEvent& Brut2NetEvent = {}, bool SiraNoKullan = false) const;
    // Does nothing: private insurance has a dialog of its own, TSigortaBrutFrm.
    void OzelSigortaBrutlestirme() {}

private:
    int TipNo() const { return Tip + 1; }
    void DegerleriKontrolEt(bool needsLine = true) const;
    bool OpenItem(TXQuery& item, const TXQuery& employeeMonth) const;
    void FillQuery(const TXQuery& xqPerGenel);

    TXQuery line_{nullptr};
};

// Selects the definition of a payroll line's item together with the wage code that it belongs to.
QString ItemDefinitionSql(const QString& Isyeri, const TDataSet& SicilAy, ItemKey item);
