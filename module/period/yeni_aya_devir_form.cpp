#include "module/period/yeni_aya_devir_form.h"

#include <QScopeGuard>

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/common/employee_list.h"
#include "module/common/other_cards.h"
#include "module/common/outdated_wages.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/questions.h"
#include "module/engine/lines/pension_contributions.h"
#include "module/entry/day_check.h"
#include "module/period/period_pointer.h"
#include "module/shell/batch_window.h"
#include "module/shell/company_list.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/moved_period.h"
#include "platform/controls/standard.h"

#include "module/period/yeni_aya_devir_form.form.inc"

namespace {

const ProgramForm<TYeniAyaDevir_Form> registration;

constexpr int NotCompletedText = 392;
constexpr int OtherUserText = 1644;
constexpr int CodeWidth = 8;

QString CompanyOf(const QString& line) { return line.left(CodeWidth).trimmed(); }
QString Numbers(YearMonth month) { return u"%1/%2"_s.arg(month.month).arg(month.year); }

// Who prints the payslips before would pay no meals, collect no instalment, and pay in euros by the last month's rate.
QStringList StillToDo(const CompanyMonth& month) {
    QStringList lines, items;
    for (const TXQuery& row : Rows(Sql(
             u"SELECT DISTINCT K.KYKM_ADI FROM KYKM_AD K, HESAPDET D, SICILAY M WHERE %1 AND %2 AND D.HESAPKODU = "
             "M.HESAPKODU AND D.TIP IN (1, 2) AND D.GUNHES NOT IN ('H', ' ', 'X') AND K.TIP = D.TIP AND K.SIRA_NO = "
             "D.SIRA_NO ORDER BY K.KYKM_ADI",
             month.Condition(u"M"), month.Condition(u"D"))))
        items.append(Text(row, u"KYKM_ADI"));
    if (HasRow(Sql(u"SELECT M.SICILNO FROM SICILAY M, SABITKYK F WHERE %1 AND F.ISYERI = M.ISYERI AND F.SICILNO = "
                   "M.SICILNO AND (F.DEGER <> 0 OR F.TUTAR <> 0)",
                   month.Condition(u"M"))))
        items.append(u"sabitlenen kalemler"_s);
    if (HasRow(Sql(u"SELECT SICILNO FROM SICILAY WHERE %1 AND SICILNO IN (SELECT SICILNO FROM BEMKATILIM WHERE %2)",
                   month.Condition(), Raw(PensionPayersCondition(month.company, month)))))
        items.append(u"bireysel emeklilik katkı payları"_s);
    // Last: a garnishment takes its share of what the others leave.
    if (HasRow(Sql(u"SELECT M.SICILNO FROM SICILAY M, BORCTAKIPPH B WHERE %1 AND B.ISYERI = M.ISYERI AND B.SICILNO = "
                   "M.SICILNO AND B.BORCTUT > B.ALACAKTUT",
                   month.Condition(u"M"))))
        items.append(u"borç taksitleri"_s);
    if (!items.isEmpty())
        lines.append(u"İşyeri %1: ayın girişleri bitince 124 numaralı programla atayınız: %2."_s.arg(
            month.company, items.join(u", ")));
    if (HasRow(Sql(u"SELECT SICILNO FROM SICILAY WHERE %1 AND DOVIZ_CINSI > 0 AND DOVIZ_MAAS > 0", month.Condition())))
        lines.append(u"İşyeri %1: dövizli ücretlerin yeni kurunu 130 numaralı programda giriniz."_s.arg(month.company));
    if (const QStringList absent = EmployeesPaidForMissingDays(month); !absent.isEmpty())
        lines.append(u"İşyeri %1: "_s.arg(month.company) + PaidMissingDaysText(absent));
    return lines;
}

}  // namespace

void TYeniAyaDevir_Form::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    closed_ = CompanyMonth::Current(*MirMainForm->xqPerGenel);
    Donem->SetText(closed_.Caption() + u" → "_s + closed_.Shifted(1).Caption());
    DevirSekli->SetItemIndex(0);
    if (PayrollSession().MerkezMi) ListCompanies(*SirketList, closed_);
}

void TYeniAyaDevir_Form::FormShow(TObject*) {
    SirketList->SetVisible(PayrollSession().MerkezMi);
    Panel1->SetVisible(PayrollSession().MerkezMi);
    btnDuzenle->SetVisible(false);
}

void TYeniAyaDevir_Form::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(49); }
void TYeniAyaDevir_Form::FormCloseQuery(TObject*, bool& CanClose) { CanClose = PanUst->Enabled(); }
void TYeniAyaDevir_Form::iptalbnClick(TObject*) { Close(); }
void TYeniAyaDevir_Form::BitBtn1Click(TObject*) { SirketList->CheckAll(true); }
void TYeniAyaDevir_Form::BitBtn2Click(TObject*) { SirketList->CheckAll(false); }
void TYeniAyaDevir_Form::SirketListClickCheck(TObject*) { btnDuzenle->SetVisible(false); }

void TYeniAyaDevir_Form::btnDuzenleClick(TObject*) {
    TDevirIseGirisCikisForm::FormOlustur(this, FIstenCikanlar, FIseGirenler, SeciliSirketler(), closed_.Shifted(1))
        ->ShowModal();
}

QStringList TYeniAyaDevir_Form::SeciliSirketler() const {
    return SirketList->Visible() ? CheckedCompanies(*SirketList) : QStringList{closed_.company};
}

void TYeniAyaDevir_Form::TamambnClick(TObject*) {
    Next next = Next::Stay;
    {
        PanUst->SetEnabled(false);
        Dugmeler->SetEnabled(false);
        const auto idle = qScopeGuard([this] {
            ShowStatus(*this, {});
            PanUst->SetEnabled(true);
            Dugmeler->SetEnabled(true);
            DevirSekli->SetFocus();
        });
        next = Run();
    }
    if (next == Next::Close) Close();
}

TYeniAyaDevir_Form::Next TYeniAyaDevir_Form::Run() {
    if (MirvalenFlag("MULTIUSAGEWORK") && !BaskaKullaniciYok()) {
        ShowMessageBox(GetIdText(OtherUserText), InformationMessage);
        return Next::Stay;
    }
    std::optional<BatchRun> run;
    try {
        run.emplace(MonthTransferJob(), [this](const QString& step) { ShowStatus(*this, step); });
    } catch (const EBatchNotAllowed& refusal) {
        ShowMessageBox(refusal.Message(), NoticeMessage);
        return Next::Close;
    }
    if (const Next answer = Ask(); answer != Next::Go) return answer;
    if (!CloseEntryWindows(this) || !TransferCompanies(*run)) return Next::Stay;

    QStringList lines = QStringList{u"İşlem Tamamlandı."_s} + run->Notes();
    for (const QString& company : done_) lines += StillToDo({closed_.Shifted(1), company});
    try {
        DevirBildirimiGonder(closed_.month, closed_.Shifted(1).month);
    } catch (const Exception& error) {
        lines.append(u"Bildirim e-postası gönderilemedi: "_s + error.Message());
    }
    ShowMessageBox(lines.join(u"\r\n"), InformationMessage);
    return Next::Close;
}

TYeniAyaDevir_Form::Next TYeniAyaDevir_Form::Ask() {
    if (closed_.month == 12 && !Agrees(u"YENİ YILA DEVİR YAPILACAK !... DEVAM ?"_s)) return Next::Close;
    const QString mode = DevirSekli->ItemIndex() == 0 ? u"         PUANTAJLAR 30 GÜN ÜZERİNDEN HESAPLANACAK..."_s
                                                      : u"         PUANTAJLAR SIFIRLANACAK..."_s;
    // What the clerk has typed there already is made anew from the month that he closes again.
    const bool isRepeated = std::ranges::any_of(SeciliSirketler(), [this](const QString& company) {
        const CompanyMonth opened = CompanyMonth{closed_, company}.Shifted(1);
        return ReadNumber(Sql(u"SELECT COUNT(*) FROM HESAP WHERE %1", opened.Condition())) > 0;
    });
    const QString loss =
        isRepeated
            ? u"\r\n\r\n%1 daha önce açılmıştı. O aydan itibaren girilmiş ücret, puantaj ve kesintiler silinip yeniden "
              "oluşturulacak (o ay girenlerle ayrılanlarınki kalır); devirden sonra tekrar giriniz."_s.arg(
                  closed_.Shifted(1).Caption())
            : QString();
    QStringList unpaid, absent, leavers;
    for (const QString& company : SeciliSirketler()) {
        // Another company has somebody else under the same number.
        const auto add = [&company](QStringList& list, const QStringList& numbers) {
            for (const QString& number : numbers)
                list.append(OtherCard{.company = company, .employee = number}.Number());
        };
        add(unpaid, EmployeesWithoutWage({closed_, company}));
        add(absent, EmployeesPaidForMissingDays({closed_, company}));
        add(leavers, LeaversWithUnpaidLeave({closed_, company}));
    }
    const QString wages = unpaid.isEmpty() ? QString() : u"\r\n\r\n"_s + MissingWagesText(unpaid);
    const QString days = absent.isEmpty() ? QString() : u"\r\n\r\n"_s + PaidMissingDaysText(absent);
    // Once their balance is closed, nothing tells any more that it is owed.
    const QString leave = leavers.isEmpty()
                              ? QString()
                              : u"\r\n\r\nAyrılanların kalan yıllık izni ödenmeden kapatılacak (sicil no: %1). "
                                "Ödenecekse önce 196 numaralı programı çalıştırınız."_s.arg(ListedEmployees(leavers));
    const int answer = ShowMessageBox(
        u"DEVİR : "_s + Numbers(closed_) + u" -> "_s + Numbers(closed_.Shifted(1)) + mode + loss + wages + days + leave,
        QuestionMessage);
    return answer == mrYes ? Next::Go : answer == mrNo ? Next::Stay : Next::Close;
}

// False when there was nothing to do.
bool TYeniAyaDevir_Form::TransferCompanies(BatchRun& run) {
    const NewLines lines = DevirSekli->ItemIndex() == 0 ? NewLines::ThirtyDays : NewLines::Empty;
    const bool girisCikisAyri = GirisCikisAyri();
    try {
        for (const QString& company : SeciliSirketler()) {
            Application().ProcessMessages();
            if (SirketDevret(run, {closed_, company}, lines, girisCikisAyri))
                MarkDone(company);
            else
                run.Note(u"İşyeri %1: devredilmedi."_s.arg(company));
        }
    } catch (const Exception& error) {
        FollowCompanyPeriod();
        RaiseWarning(u"İşlem Tamamlanamadı !...\r\n"_s + GetIdText(NotCompletedText) + u"\r\n"_s +
                     (done_.isEmpty() ? QString() : u"Devredilen işyerleri: %1\r\n"_s.arg(done_.join(u", "))) +
                     error.Message());
    }
    ShowStatus(*this, {});
    FollowCompanyPeriod();
    if (done_.isEmpty()) ShowMessageBox(run.Notes().join(u"\r\n"), InformationMessage);
    return !done_.isEmpty();
}

void TYeniAyaDevir_Form::MarkDone(const QString& company) {
    done_.append(company);
    for (int line = 0; line < SirketList->Items()->Count(); ++line) {
        if (CompanyOf((*SirketList->Items())[line]) != company) continue;
        SirketList->SetChecked(line, false);
        SirketList->SetItemEnabled(line, false);
    }
}

#include "moc_yeni_aya_devir_form.cpp"
