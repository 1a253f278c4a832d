#include "module/entry/frm_bem_ata_sorgu.h"

#include "framework/controls/zel_bit_button.h"
#include "module/shell/table_editor_parts.h"

#include "module/entry/frm_bem_ata_sorgu.form.inc"

QString TfrmBEMAtaSorgu::DeductionName(TZelEdit& number) {
    const std::optional<QString> name = ReadText(
        TXQuery::SQLWithNoLock(Sql(u"SELECT KYKM_ADI FROM KYKM_AD WHERE TIP=3 AND SIRA_NO=%1", number.AsInteger())));
    if (!name || number.AsInteger() < 1) Refuse(number, u"Bu numarada bir kesinti tanımlı değil."_s);
    return *name;
}

QStringList TfrmBEMAtaSorgu::PaidItems() const {
    QStringList numbers;
    for (const QString& entry : LBEskiKesinti->Items()->ToList()) numbers.append(entry.section(u'-', 0, 0));
    return numbers;
}

void TfrmBEMAtaSorgu::IncBtnClick(TObject*) {
    const QString entry = QString::number(OncekiKesNo->AsInteger()) + u'-' + DeductionName(*OncekiKesNo);
    if (LBEskiKesinti->Items()->IndexOf(entry) < 0) {
        LBEskiKesinti->Items()->Add(entry);
        OncekiKesNo->SetText({});
    }
    OncekiKesNo->SetFocus();
}

void TfrmBEMAtaSorgu::ExcBtnClick(TObject*) { LBEskiKesinti->DeleteSelected(); }

void TfrmBEMAtaSorgu::TamamBtnClick(TObject*) {
    CheckInput();
    ModalResult = mrOk;
}

#include "moc_frm_bem_ata_sorgu.cpp"
