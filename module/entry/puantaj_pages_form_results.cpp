// Calculates the employee's month and shows it on the result tabs.

#include "framework/controls/key_edit.h"
#include "framework/controls/zel_edit.h"
#include "framework/forms/host_messages.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/messages.h"
#include "framework/grids/zelvar_grid.h"
#include "module/common/months.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/entry/puantaj_pages_form.h"
#include "module/shell/mir_gform_dm.h"
#include "platform/controls/standard.h"

namespace {

// A month is calculated either at once, by KykExit and MuafExit, or through this message, which
// CalculateLater posts. Both ways end in Brut2Net_Cagirma, which lets Calculate fill pj_ and then
// has DegerLeri_Ata write pj_ and the figures of the Qu_SicilAy row to the edits. hasOldResults_
// links the two ways: a direct calculation clears it, so a message that is still waiting does
// nothing. The edits of the SGK tables are created in code and found again by name, so
// CreateSgkTables has to run before these tables are written or their rows are named.
constexpr int CalculateMessage = 4024;  // window message that the form posts to itself

// The columns of the SGK tables. Each text is the beginning of its edits' names; the row gives the end.
const QStringList BaseColumns = {u"ayici_ucret_"_s, u"ayici_yardim_"_s, u"ayici_izin_"_s, u"ucret_"_s,
                                 u"yardim_"_s,      u"izin_"_s,         u"toplam_"_s};
// The blank entries keep these rows in line with the seven BaseColumns: AddRow still creates an
// edit for them, but without a name, and WriteRow passes over them.
const QStringList Days = {u"ayici_normal_"_s, {}, u"ayici_izin_"_s, u"normal_"_s, {}, u"izin_"_s, u"toplam_"_s};
const QStringList AllowanceColumns = {u"ayici_yardim_"_s, u"yardim_"_s, u"toplam_"_s};
const QStringList GeneralColumns = {u"genel_ayici_normal_"_s, u"genel_ayici_izin_"_s, u"genel_normal_"_s,
                                    u"genel_izin_"_s, u"genel_toplam_"_s};

// Blank names must stay blank. With the suffix "gun", the two blanks in Days would otherwise give
// two edits that are both named "gun".
QStringList WithSuffix(QStringList names, const QString& suffix) {
    for (QString& name : names)
        if (!name.isEmpty()) name += suffix;
    return names;
}

}  // namespace

// --- Calculation ---

void TPuantajPagesForm::KykExit(TObject*) {
    // Input is stored first, so that the calculation does not run on lines that are still being
    // edited.
    SaveChanges();
    Brut2Net_Cagirma();
    ReadLineAgain();
}
void TPuantajPagesForm::MuafExit(TObject* Sender) { KykExit(Sender); }

// The totals are shown beside the lines, so any change of lines calculates them again: once for several changes, and
// after their transaction.
void TPuantajPagesForm::CalculateLater() {
    // Only the call that turns the flag from false to true posts. If three lines are stored before
    // the message arrives, the second and third find the flag set, and one calculation covers them
    // all.
    if (!std::exchange(hasOldResults_, true)) Post(CalculateMessage);
}

void TPuantajPagesForm::WndProc(TMessage& message) {
    TPFormChild::WndProc(message);
    // The flag is checked again because a direct calculation may have run since the message was
    // posted.
    if (message.Msg == CalculateMessage && hasOldResults_) Brut2Net_Cagirma();
    if (message.Msg == FormMessage::Record && message.WParam == zdsPost) FocusLineNumber();
}

void TPuantajPagesForm::Brut2Net_Cagirma() {
    // Cleared before the calculation, not after it. If Calculate threw while the flag was still
    // set, CalculateLater would take a message to be on its way and post no more.
    hasOldResults_ = false;
    if (SicilNo().isEmpty()) return;
    pj_ = {};  // if the calculation fails, no other employee's results stay
    try {
        Calculate(pj_);
    } catch (...) {
        // Calculate may have filled part of the record before it failed. The record is reset and
        // shown that way, and the exception then goes on to the caller.
        pj_ = {};
        DegerLeri_Ata();
        throw;
    }
    DegerLeri_Ata();
}

// --- Result tabs ---

double TPuantajPagesForm::AmountOfMonth(QStringView column) const { return Amount(*Qu_SicilAy, column); }
// The debt fields use this text, too. BorcBilgileriGoster reads their last values back from the
// edits, so rounding alone does not count as a change by the clerk.
QString TPuantajPagesForm::TutarYaz(double value) const { return FloatToText(RoundAmount(value)); }

// The label is found by its name, which must be that of the edit with "_L" added. Only edits that
// have such a label may be passed.
void TPuantajPagesForm::SetVisibleWithLabel(TZelEdit& edit, bool visible) {
    edit.SetVisible(visible);
    dynamic_cast<TControl&>(*FindComponent(edit.Name() + u"_L"_s)).SetVisible(visible);
}

void TPuantajPagesForm::DegerLeri_Ata() {
    // The stored row holds the cumulative figures without this calculation, so the kum_ edits add
    // the new result. With 10000 in GV_MAT and 2500 in gv_mat_hes, dev_gv_mat shows 10000 and
    // kum_gv_mat 12500.
    const double cumulativeBase = AmountOfMonth(u"GV_MAT");
    const double cumulativeTax = AmountOfMonth(u"GV_KUM");
    // One result may go to several edits, as top_kazanc does. ozet_diger is what remains of the
    // gross after legal deductions and net pay: 50000 - 12000 - 36000 gives 2000. The three parts
    // therefore add up to ozet_brut again.
    const std::pair<TZelEdit*, double> values[] = {
        {normal_kazanc, pj_.normal_kazanc},
        {ek_kazanc, pj_.top_ek_kazanc},
        {yardim, pj_.top_yardim},
        {toplam_kazanc, pj_.top_kazanc},
        {ssk_kesinti, pj_.ssk_isci},
        {gv_kesinti, pj_.gv_tut},
        {dv_kesinti, pj_.dv_tut},
        {Toplam_kesinti, pj_.top_yasal_kes},
        {istihkak_kesinti, pj_.istihkak},
        {Ozel_kesinti, pj_.top_ozel_kes},
        {Ters_bakiye, AmountOfMonth(u"TERSBAKIYE")},
        {yuv_mik, pj_.yuv_miktari},
        {odenecek, pj_.net_ucret},

        {ozet_brut, pj_.top_kazanc},
        {ozet_yasal, pj_.top_yasal_kes},
        {ozet_diger, pj_.top_kazanc - pj_.top_yasal_kes - pj_.net_ucret},
        {ozet_net, pj_.net_ucret},

        {NETopTerkin, pj_.ToplamGvTerkinTutari},
        {Toplam_indirim, pj_.top_gv_indirim},
        {gayri_safi, pj_.gayri_safi_kazanc},
        {diger_muafiyet, pj_.top_gv_muaf},
        {NET_GV_MAT, pj_.gv_mat_hes},
        {gv_kesinti2, pj_.gv_tut},
        {SSKTerkin, pj_.ToplamSskTerkinTutari},
        {UcretTerkin, pj_.ToplamUcretTerkinTutari},
        {asgGVTerkin, pj_.ASGUCRGV_IND},

        {dev_gv_mat, cumulativeBase},
        {kum_gv_mat, cumulativeBase + pj_.gv_mat_hes},
        {dev_gv_tutar, cumulativeTax},
        {kum_gv_tutar, cumulativeTax + pj_.gv_tut},
        {KumASGKumMat, AmountOfMonth(u"ASGKUMGV_MAT") + pj_.ASGUCRGV_MAT},

        {g_iade, pj_.vi_mat},
        {NENetSarkanTutar, pj_.NeteEklenecekSarkanTutar},
        {g_iade_dv, pj_.vidvtut},
        {Kal_Gv, pj_.gv_tut - pj_.ToplamGvTerkinTutari - pj_.vi_mat},
        {dv_matrah, pj_.dv_mat_hes},
        {dv_kesinti2, pj_.dv_tut},
        {NEArge_DV_Terkin, pj_.ToplamDVTerkinTutari},
        {NEDVMuaf, pj_.UCUSGORDVIND},
        {asgDVTerkin, pj_.ASGUCRDV_IND},
    };
    for (const auto& [edit, value] : values) edit->SetText(TutarYaz(value));
    const bool hasTaxDue = IsVersionAtLeast502();
    if (hasTaxDue) {
        olmali_kum_gv_tutar->SetText(TutarYaz(pj_.olmali_gv_kum));
        fark_kum_gv_tutar->SetText(TutarYaz(pj_.gv_fark_tut));
    }
    // The two edits are filled from version 502 on, but shown only for years before 2022: 2021
    // shows them, 2022 hides them although they have values.
    const bool showsTaxDue = hasTaxDue && !IsYearAtLeast(Sirket(), 2022);
    SetVisibleWithLabel(*olmali_kum_gv_tutar, showsTaxDue);
    SetVisibleWithLabel(*fark_kum_gv_tutar, showsTaxDue);

    const TDataSet& legal = *Module().glob;
    // Where the law exempts the minimum wage from income tax, there is no living allowance.
    const bool exemptsMinimumWage = Text(legal, u"ASGUCRGV_MUAF") == u"E";
    // The flag swaps the edits: asgGVTerkin and KumASGKumMat appear exactly when g_iade
    // disappears. asgDVTerkin depends on a flag of its own, so it can be visible independently of
    // them.
    SetVisibleWithLabel(*asgGVTerkin, exemptsMinimumWage);
    SetVisibleWithLabel(*KumASGKumMat, exemptsMinimumWage);
    SetVisibleWithLabel(*g_iade, !exemptsMinimumWage);
    SetVisibleWithLabel(*asgDVTerkin, Text(legal, u"ASGUCRDV_MUAF") == u"E");
    // Only one of the two SGK tabs is written and the other keeps its former text. If the
    // visibility of TSBilgi2Detayli changes, this method must run again.
    TSBilgi2Detayli->TabVisible() ? SgkDetayAta() : SgkGenelAta();
}

// --- SGK tables, with columns for the earlier parts of the month and for the open part ---

void TPuantajPagesForm::AddColumnTitles(TTabSheet& tab, const QStringList& titles) {
    // Blank names give one unnamed edit for each title. They are turned into headings below, so
    // the headings stand in the same columns as the figures.
    AddRow(tab, {}, QStringList(titles.size(), QString()));
    const std::vector<TControl*>& controls = tab.Controls();
    for (qsizetype i = 0; i < titles.size(); ++i) {
        // The edits just added are the last controls of the tab. With one label and seven edits on
        // it, the first title goes to index 8 - 7 = 1 and the last to index 7. Nothing may be
        // added to the tab between AddRow and this loop.
        auto& head = dynamic_cast<TZelEdit&>(*controls[controls.size() - size_t(titles.size() - i)]);
        // AddRow has set the edit up for a number, so it is switched to text before the title is
        // written.
        head.TypeOfField = TZelEdit::taString;
        head.Comma = false;
        head.SetBorderStyle(TCustomEdit::bsNone);
        head.SetText(titles[i]);
    }
}

// The form owns the label and the edits, so nobody deletes them here. The label is returned for
// callers that change it further.
TLabel& TPuantajPagesForm::AddRow(TTabSheet& tab, const QString& caption, const QStringList& editNames,
                                  const QString& labelName) {
    auto* text = new TLabel(this);
    if (!labelName.isEmpty()) text->SetName(labelName);
    text->SetCaption(caption);
    text->SetParent(&tab);
    for (const QString& name : editNames) {
        auto* edit = new TZelEdit(this);
        // Write finds an edit by this name, so it must be unique on the form. An edit without a
        // name can't be written later.
        if (!name.isEmpty()) edit->SetName(name);
        edit->TypeOfField = TZelEdit::taDouble;
        edit->Comma = true;
        // The details tab shows as many decimals as amounts have, the general tab none.
        edit->Decimal = quint8(&tab == TSBilgi2Detayli ? AmountDecimals() : 0);
        edit->SetMaxLength(12);
        edit->SetAlignment(TControl::taRightJustify);
        // The figures are only for display, so the clerk can't type in them and Tab passes them
        // by.
        edit->SetReadOnly(true);
        edit->TabStop = false;
        edit->SetColor(clBtnFace);
        edit->SetBeside(true);
        edit->SetParent(&tab);
    }
    return *text;
}

// Runs once for a form, as a second run would use the same names again. The order of the calls is
// the order of the rows. The suffixes given here must match those that SgkDetayAta and SgkGenelAta
// write to.
void TPuantajPagesForm::CreateSgkTables() {
    TTabSheet& details = *TSBilgi2Detayli;
    const auto bases = [&](const QString& caption, const QString& suffix, const QString& label = {}) {
        AddRow(details, caption, WithSuffix(BaseColumns, suffix), label);
    };
    // For rows that have no figure of their own in the second and fifth columns, which stay empty.
    const auto days = [&](const QString& caption, const QString& suffix) {
        AddRow(details, caption, WithSuffix(Days, suffix));
    };
    AddColumnTitles(
        details, {u"Ayiçi Ücret"_s, u"Ayiçi Diğer"_s, u"Ayiçi İzin"_s, u"Ücret"_s, u"Diğer"_s, u"İzin"_s, u"Toplam"_s});
    days(u"Gün"_s, u"gun"_s);
    bases(u"SGK'ya tabi"_s, u"ssktabi"_s);
    // Each word serves as suffix of the edits and, with "_l" added, as name of the row's label:
    // "kalan" gives ucret_kalan and kalan_l. The captions stay empty until NameCarriedRows sets
    // them. All seven columns get edits, but only those in AllowanceColumns are written.
    for (const QString& row :
         u"ikiayonce_devir birayonce_devir ikiayonce_sarf birayonce_sarf ikiayonce_kalan "
         "birayonce_kalan kalan"_s.split(u' '))
        bases({}, row, row + u"_l"_s);
    bases(u"İşçi Matrahı"_s, u"isci"_s);
    bases(u"İşvr. Matrahı"_s, u"isvr"_s);
    days(u"İşçi Primi"_s, u"isci_prim"_s);
    days(u"İşvr. Primi"_s, u"isvr_prim"_s);
    AddRow(details, u"SGK işçi oran"_s, {u"isci_ssk_oran"_s});
    AddRow(details, u"SGK işveren oran"_s, {u"isvr_ssk_oran"_s}).SetBeside(true);

    // The prefix "genel_" lets this table use the same suffixes as the other one on the same form:
    // genel_normal_gun beside normal_gun. Write also recognizes the table by it.
    TTabSheet& general = *TSBilgi2Genel;
    AddColumnTitles(general, {u"Ayiçi Normal"_s, u"Ayiçi İzin"_s, u"Normal"_s, u"İzin"_s, u"Toplam SGK"_s});
    AddRow(general, u"Gün"_s, WithSuffix(GeneralColumns, u"gun"_s));
    AddRow(general, u"İşçi Matrahı"_s, WithSuffix(GeneralColumns, u"isci"_s));
    AddRow(general, u"İşvr. Matrahı"_s, WithSuffix(GeneralColumns, u"isvr"_s));
    AddRow(general, u"İşçi Primi"_s, WithSuffix(GeneralColumns, u"isci_prim"_s));
    AddRow(general, u"İşvr. Primi"_s, WithSuffix(GeneralColumns, u"isvr_prim"_s));
    AddRow(general, u"İşçi SGK Oran"_s, {u"genel_isci_ssk_oran"_s});
    AddRow(general, u"İşvr. SGK Oran"_s, {u"genel_isvr_ssk_oran"_s});
}

void TPuantajPagesForm::NameCarriedRows(const QString& left) {
    const auto name = [this](const QString& row, int monthsBack, const QString& what) {
        // Shifting crosses the turn of the year: for January 2025, one month back is 12/2024 and
        // two months back is 11/2024.
        const YearMonth period = Month().Shifted(-monthsBack);
        dynamic_cast<TLabel&>(*FindComponent(row + u"_l"_s))
            .SetCaption(u"%1/%2 %3"_s.arg(period.month).arg(period.year).arg(what));
    };
    for (const auto& [month, back] : {std::pair{u"ikiayonce"_s, 2}, {u"birayonce"_s, 1}}) {
        name(month + u"_devir"_s, back, u"Devir"_s);
        name(month + u"_sarf"_s, back, u"Sarf"_s);
        name(month + u"_kalan"_s, back, left);
    }
    // Zero months back: this row is about the shown month itself.
    name(u"kalan"_s, 0, left);
}

void TPuantajPagesForm::Write(const QString& edit, double value) {
    // Figures of the general tab are passed on unrounded, while all others are rounded as amounts.
    const bool rounds = !edit.startsWith(u"genel_");
    dynamic_cast<TZelEdit&>(*FindComponent(edit)).SetText(rounds ? TutarYaz(value) : FloatToText(value));
}

// Values are matched to the prefixes that are not blank, in order. For Days, the third value goes
// to "normal_", although that is the fourth entry. If there are fewer values than columns, the
// remaining edits keep their text; surplus values are dropped.
void TPuantajPagesForm::WriteRow(const QString& suffix, const QStringList& prefixes,
                                 const std::vector<double>& values) {
    size_t next = 0;
    for (const QString& prefix : prefixes)
        if (!prefix.isEmpty() && next < values.size()) Write(prefix + suffix, values[next++]);
}

void TPuantajPagesForm::SgkDetayAta() {
    const TDataSet& company = Sirket();
    // What the earlier parts of the month have used: the stored figure plus the one from an
    // earlier payroll, which is 0 unless a derived form overrides DeclaredTotal.
    const double usedOfTwo = AmountOfMonth(u"DEV_IKIAYONCEDEN_SARF") + DeclaredTotal(u"TSSK_IKIAYONCEDEN_SARF");
    const double usedOfOne = AmountOfMonth(u"DEV_BIRAYONCEDEN_SARF") + DeclaredTotal(u"TSSK_BIRAYONCEDEN_SARF");
    const double left = AmountOfMonth(u"DEV_K5510M80_SARKAN") + DeclaredTotal(u"TK5510M80_SARKAN");
    // Appends the total for the last column: {20, 2, 5, 1} becomes {20, 2, 5, 1, 28}. It fits only
    // rows whose figures exclude one another.
    const auto withSum = [](std::vector<double> values) {
        values.push_back(std::accumulate(values.begin(), values.end(), 0.0));
        return values;
    };
    WriteRow(u"gun"_s, Days,
             withSum({AmountOfMonth(u"DEV_NORMAL_GUN"), AmountOfMonth(u"DEV_IZIN_GUN"), pj_.ssk_norm_gun,
                      pj_.ssk_izin_gun}));
    // Leaves out the two leave columns, whose edits stay empty in this row. The list must have as
    // many columns as there are values, with the total last.
    WriteRow(u"ssktabi"_s, {BaseColumns[0], BaseColumns[1], BaseColumns[3], BaseColumns[4], BaseColumns[6]},
             withSum({AmountOfMonth(u"DEV_SSK_TABI_UCRET"), AmountOfMonth(u"DEV_SSK_TABI_YARDIM"),
                      pj_.K5510M80_UCRET_TUTAR, pj_.K5510M80_YARDIM_TUTAR}));
    // Two values for three columns, so the total of this row is not written. The same holds for
    // birayonce_devir.
    WriteRow(u"ikiayonce_devir"_s, AllowanceColumns,
             {TK5510M80::DoGetIkiAyOnceDevredenAyIciDiger(pj_, false, company),
              TK5510M80::DoGetIkiAyOnceDevredenDiger(pj_, usedOfTwo)});
    WriteRow(u"birayonce_devir"_s, AllowanceColumns,
             {TK5510M80::DoGetBirAyOnceDevredenAyIciDiger(pj_, false, company),
              TK5510M80::DoGetBirAyOnceDevredenDiger(pj_, usedOfOne)});
    // From here on the totals of the allowance rows come from TK5510M80 and are not added up from
    // the two cells before them.
    WriteRow(u"ikiayonce_sarf"_s, AllowanceColumns,
             {TK5510M80::DoGetIkiAyOnceSarfAyIciDiger(usedOfTwo), TK5510M80::DoGetIkiAyOnceSarfDiger(pj_),
              TK5510M80::DoGetIkiAyOnceSarfToplam(pj_, usedOfTwo)});
    WriteRow(u"birayonce_sarf"_s, AllowanceColumns,
             {TK5510M80::DoGetBirAyOnceSarfAyIciDiger(usedOfOne), TK5510M80::DoGetBirAyOnceSarfDiger(pj_),
              TK5510M80::DoGetBirAyOnceSarfToplam(pj_, usedOfOne)});
    WriteRow(
        u"ikiayonce_kalan"_s, AllowanceColumns,
        {TK5510M80::DoGetIkiAyOnceKalanAyIciDiger(pj_, false, usedOfTwo, company),
         TK5510M80::DoGetIkiAyOnceKalanDiger(pj_, usedOfTwo), TK5510M80::DoGetIkiAyOnceKalanToplam(pj_, usedOfTwo)});
    WriteRow(
        u"birayonce_kalan"_s, AllowanceColumns,
        {TK5510M80::DoGetBirAyOnceKalanAyIciDiger(pj_, false, usedOfOne, company),
         TK5510M80::DoGetBirAyOnceKalanDiger(pj_, usedOfOne), TK5510M80::DoGetBirAyOnceKalanToplam(pj_, usedOfOne)});
    WriteRow(u"kalan"_s, AllowanceColumns,
             {TK5510M80::DoGetKalanAyIciDiger(left), TK5510M80::DoGetKalanDiger(pj_),
              TK5510M80::DoGetKalanToplam(pj_, left)});

    const double workerWage = AmountOfMonth(u"DEV_SSK_ISC_UCRET") + DeclaredTotal(u"TSSK_ISC_UCRET");
    const double workerBonus = AmountOfMonth(u"DEV_SSK_ISC_IKRAMIYE") + DeclaredTotal(u"TSSK_ISC_IKRAMIYE");
    // ssk_isci_ucret_hes includes the leave, which has its own column and is therefore subtracted
    // from the wage: 30000 with 2000 for leave shows as 28000 and 2000. The declared leave is
    // moved from the wage to the leave column in the same way.
    WriteRow(u"isci"_s, BaseColumns,
             {workerWage - DeclaredTotal(u"TSSK_ISCI_IZIN_HES"), workerBonus,
              AmountOfMonth(u"DEV_IZIN_MAT") + DeclaredTotal(u"TSSK_ISCI_IZIN_HES"),
              pj_.ssk_isci_ucret_hes - pj_.ssk_isci_izin_hes, pj_.ssk_isci_ikramiye_hes, pj_.ssk_isci_izin_hes,
              workerWage + workerBonus + pj_.ssk_isci_ucret_hes + pj_.ssk_isci_ikramiye_hes});
    const double employerWage = AmountOfMonth(u"DEV_SSK_ISVR_UCRET") + DeclaredTotal(u"TSSK_ISVR_UCRET");
    const double employerBonus = AmountOfMonth(u"DEV_SSK_ISVR_IKRAMIYE") + DeclaredTotal(u"TSSK_ISVR_IKRAMIYE");
    WriteRow(u"isvr"_s, BaseColumns,
             {employerWage - DeclaredTotal(u"TSSK_ISVR_IZIN_HES"), employerBonus,
              AmountOfMonth(u"DEV_IZIN_IMA") + DeclaredTotal(u"TSSK_ISVR_IZIN_HES"),
              pj_.ssk_isvr_ucret_hes - pj_.ssk_isvr_izin_hes, pj_.ssk_isvr_ikramiye_hes, pj_.ssk_isvr_izin_hes,
              employerWage + employerBonus + pj_.ssk_isvr_ucret_hes + pj_.ssk_isvr_ikramiye_hes});
    // TSSK_ISCI and ssk_isci include their leave parts, so these are subtracted from the normal
    // figures and each is counted once. With nothing stored, 1400 declared with 100 for leave, and
    // 700 now with 50 for leave, the row is 1300, 100, 650, 50 and the total 2100.
    WriteRow(
        u"isci_prim"_s, Days,
        withSum({AmountOfMonth(u"DEV_SSK_ISCI_NORM") + DeclaredTotal(u"TSSK_ISCI") - DeclaredTotal(u"TSSK_ISCI_IZIN"),
                 AmountOfMonth(u"DEV_SSK_ISCI_IZIN") + DeclaredTotal(u"TSSK_ISCI_IZIN"),
                 pj_.ssk_isci - pj_.ssk_isci_izin, pj_.ssk_isci_izin}));
    WriteRow(
        u"isvr_prim"_s, Days,
        withSum({AmountOfMonth(u"DEV_SSK_ISVR_NORM") + DeclaredTotal(u"TSSK_ISVR") - DeclaredTotal(u"TSSK_ISVR_IZIN"),
                 AmountOfMonth(u"DEV_SSK_ISVR_IZIN") + DeclaredTotal(u"TSSK_ISVR_IZIN"),
                 pj_.ssk_isvr - pj_.ssk_isvr_izin, pj_.ssk_isvr_izin}));
    Write(u"isci_ssk_oran"_s, pj_.ssk_isci_oran);
    Write(u"isvr_ssk_oran"_s, pj_.ssk_isvr_oran);
}

void TPuantajPagesForm::SgkGenelAta() {
    // Writes a row: normal and leave figures of the month's earlier parts, those of this part, and the total.
    const auto write = [&](const QString& suffix, QStringView normal, QStringView leave, double now, double nowLeave,
                           double declared = 0, double declaredLeave = 0) {
        // The declared figure includes its leave, the stored one is taken as normal only. With
        // 20000 stored and 5000 declared, of which 500 is leave, this is 24500.
        const double before = AmountOfMonth(normal) + declared - declaredLeave;
        const double beforeLeave = AmountOfMonth(leave) + declaredLeave;
        // now includes nowLeave, so the total adds now alone. With 24500 and 1500 before, and
        // 10000 now with 800 for leave, the row is 24500, 1500, 9200, 800 and 36000.
        WriteRow(suffix, GeneralColumns, {before, beforeLeave, now - nowLeave, nowLeave, before + beforeLeave + now});
    };
    // ssk_norm_gun does not include leave days, but write expects a figure that does, so they are
    // added first: 25 and 3 are passed as 28 and 3, and shown as 25 and 3.
    write(u"gun"_s, u"DEV_NORMAL_GUN", u"DEV_IZIN_GUN", pj_.ssk_norm_gun + pj_.ssk_izin_gun, pj_.ssk_izin_gun);
    write(u"isci"_s, u"DEV_NORMAL_MAT", u"DEV_IZIN_MAT", pj_.ssk_isci_mat_hes, pj_.ssk_isci_izin_hes,
          DeclaredTotal(u"TSSK_ISCI_MAT_HES"), DeclaredTotal(u"TSSK_ISCI_IZIN_HES"));
    write(u"isvr"_s, u"DEV_NORMAL_IMA", u"DEV_IZIN_IMA", pj_.ssk_isvr_mat_hes, pj_.ssk_isvr_izin_hes,
          DeclaredTotal(u"TSSK_ISVR_MAT_HES"), DeclaredTotal(u"TSSK_ISVR_IZIN_HES"));
    write(u"isci_prim"_s, u"DEV_SSK_ISCI_NORM", u"DEV_SSK_ISCI_IZIN", pj_.ssk_isci, pj_.ssk_isci_izin,
          DeclaredTotal(u"TSSK_ISCI"), DeclaredTotal(u"TSSK_ISCI_IZIN"));
    write(u"isvr_prim"_s, u"DEV_SSK_ISVR_NORM", u"DEV_SSK_ISVR_IZIN", pj_.ssk_isvr, pj_.ssk_isvr_izin,
          DeclaredTotal(u"TSSK_ISVR"), DeclaredTotal(u"TSSK_ISVR_IZIN"));
    Write(u"genel_isci_ssk_oran"_s, pj_.ssk_isci_oran);
    Write(u"genel_isvr_ssk_oran"_s, pj_.ssk_isvr_oran);
}

// Any number other than the first three kinds gives the exemption grid; there is no check for an
// unknown kind.
TZelvarGrid& TPuantajPagesForm::TipGrid(int Tip) const {
    return Tip == Earning     ? *KazancGrid
           : Tip == Allowance ? *YardimGrid
           : Tip == Deduction ? *KesintiGrid
                              : *MuafiyetGrid;
}
