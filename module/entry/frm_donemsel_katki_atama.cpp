#include "module/entry/frm_donemsel_katki_atama.h"

#include "framework/controls/zel_bit_button.h"
#include "module/common/payroll_session.h"
#include "module/shell/table_editor_parts.h"

#include "module/entry/frm_donemsel_katki_atama.form.inc"

namespace {
constexpr int CodeWidth = 8;
}

// Only companies that stand in the same month can take part.
void TfrmDonemselKatkiAtama::FormCreate(TObject*) {
    if (!PayrollSession().MerkezMi) return;
    const CompanyMonth own = CompanyMonth::Current();
    for (const TXQuery& row : Rows(u"select isyeri,simdikiyil,simdikiay,gizli from sirket order by isyeri"_s)) {
        const CompanyMonth month = CompanyMonth::Current(row);
        const bool isOwn = CompareTextForDb(month.company, own.company) == 0;
        const bool isHidden = !isOwn && IsYes(row, u"GIZLI");
        const QString period = u" %1/%2 "_s.arg(month.month, 2, 10, QChar(u'0')).arg(month.year);
        const int entry = SirketList->Items()->Add(month.company.leftJustified(CodeWidth) + period +
                                                   (isHidden ? u"(Gizli)"_s : QString()));
        SirketList->SetChecked(entry, isOwn);
        SirketList->SetItemEnabled(entry, !isOwn && !isHidden && month.Number() == own.Number());
    }
}

void TfrmDonemselKatkiAtama::FormShow(TObject*) { GrpSirketler->SetVisible(MerkezSirket); }

void TfrmDonemselKatkiAtama::CheckAllClick(TObject* Sender) { SirketList->CheckAll(Sender == HepsiBtn); }

void TfrmDonemselKatkiAtama::kesnoExit(TObject*) {
    Kesinti->SetText({});
    if (KesintiNo() > 0 && ActiveControl() != IptalBtn) Kesinti->SetText(DeductionName(*kesno));
}

void TfrmDonemselKatkiAtama::CheckInput() {
    if (kesno->Text().trimmed().isEmpty()) Refuse(*kesno, EmptyFieldText);
    if (KesintiNo() > 0) DeductionName(*kesno);
}

int TfrmDonemselKatkiAtama::KesintiNo() const { return kesno->AsInteger(); }

QStringList TfrmDonemselKatkiAtama::Companies() const {
    QStringList codes;
    for (int i = 0; MerkezSirket && i < SirketList->Items()->Count(); ++i)
        if (SirketList->Checked(i)) codes.append((*SirketList->Items())[i].left(CodeWidth).trimmed());
    return codes;
}

#include "moc_frm_donemsel_katki_atama.cpp"
