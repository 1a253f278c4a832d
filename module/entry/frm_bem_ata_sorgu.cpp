/*
 * Collects deduction numbers in a list box, one at a time, and shares its checks with dialogs
 * derived from it. AddDeduction stores number and name as one text, from which DeductionNumbersIn
 * later takes the part before the first hyphen, so both must keep the same format.
 */
#include "module/entry/frm_bem_ata_sorgu.h"

#include "framework/controls/zel_bit_button.h"
#include "module/common/payroll_items.h"
#include "module/shell/table_editor_parts.h"

#include "module/entry/frm_bem_ata_sorgu.form.inc"

QString DeductionName(TZelEdit& number) {
    const ItemKey item{Deduction, number.AsInteger()};
    const std::optional<QString> name =
        ReadText(TXQuery::SQLWithNoLock(Sql(u"SELECT KYKM_ADI FROM KYKM_AD WHERE %1", item.Condition())));
    // A number below 1 is refused even if the table has a row for it.
    if (!name || number.AsInteger() < 1)
        Refuse(number, u"Bu numarada bir kesinti yok. Tanımlı bir kesintinin numarasını giriniz."_s);
    return *name;
}

void AddDeduction(TZelEdit& number, TListBox& list) {
    const QString entry = QString::number(number.AsInteger()) + u'-' + DeductionName(number);
    // A deduction listed already isn't added twice; its number stays in the edit.
    if (list.Items()->IndexOf(entry) < 0) {
        list.Items()->Add(entry);
        number.SetText({});
    }
    number.SetFocus();
}

QStringList DeductionNumbersIn(const TListBox& list) {
    QStringList numbers;
    for (const QString& entry : list.Items()->ToList())
        numbers.append(QString::number(entry.section(u'-', 0, 0).toInt()));
    return numbers;
}

QStringList TfrmBEMAtaSorgu::EarlierDeductionNumbers() const { return DeductionNumbersIn(*LBEskiKesinti); }

void TfrmBEMAtaSorgu::IncBtnClick(TObject*) { AddDeduction(*OncekiKesNo, *LBEskiKesinti); }
void TfrmBEMAtaSorgu::ExcBtnClick(TObject*) { LBEskiKesinti->DeleteSelected(); }

void TfrmBEMAtaSorgu::TamamBtnClick(TObject*) {
    CheckInput();
    // Reached only if CheckInput refused nothing, so wrong input keeps the dialog open.
    ModalResult = mrOk;
}

#include "moc_frm_bem_ata_sorgu.cpp"
