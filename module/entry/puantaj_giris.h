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

    bool WithTransaction = true;  // off for callers who have one of their own
    QString Isyeri;               // the session's company
    QString SicilNo;
    TPuantajGirisTipi Tip = pgtKazanc;
    quint8 SiraNo = 0;  // 0 is none
    double Deger = 0;
    double Tutar = 0;
    double NetTutar = 0;

    // Ready for another line of the same company.
    void Temizle();
    // The amounts that follow from Deger. Nothing is stored.
    void TutarHesaplat(const TBordroGlobalQueries& GlobalQueries);
    // Stores the three values; a missing line is made.
    void PuantajSakla(const TXQuery& xqPerGenel);
    // The gross amount that pays NetTutar; 0 when the employee's wage code has no such item. Stored on demand.
    double TekBrutlestir(const TBordroGlobalQueries& GlobalQueries, bool Guncelle);
    // Of all lines of the employee-month that were agreed as net amounts.
    void TumBrutlestir(const TBordroGlobalQueries& GlobalQueries);
    // Writes this month's instalments of the employee's debts into his deduction lines: of all, or of the one numbered
    // SiraNo. The month is calculated in the copy; the event tells a caller who shows it to do so again.
    void KesintiHesapla(const TBordroGlobalQueries& GlobalQueries, puantaj_record PJ = {},
                        const TBrut2NetEvent& Brut2NetEvent = {}, bool SiraNoKullan = false) const;
    // Has a dialog of its own, TSigortaBrutFrm.
    void OzelSigortaBrutlestirme() {}

private:
    int TipNo() const { return Tip + 1; }
    void DegerleriKontrolEt(bool needsLine = true) const;
    bool OpenItem(TXQuery& item, const TXQuery& employeeMonth) const;
    void FillQuery(const TXQuery& xqPerGenel);

    TXQuery line_{nullptr};
};

// The definition of a payroll line's item, with the wage code that it belongs to.
QString ItemDefinitionSql(const QString& Isyeri, const TDataSet& SicilAy, ItemKey item);
