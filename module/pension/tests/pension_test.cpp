/*
 * Drives the pension windows as a clerk would and checks the database rows, report lines and
 * stored JSON documents that result. Participations in TBLBEMKATILIM are the centre: they are
 * typed in a form, inserted directly or changed in bulk, then turned into amounts of deduction 6
 * and from there into reports and documents in AIPINSFIRMDATA. A click that opens a dialog doesn't
 * return until the dialog is closed, so the helpers queue the answers in `User` before the click.
 * The order of the queued answers must match the order in which the boxes appear. What a dialog
 * offered can only be checked after that click.
 */
#include <gmock/gmock.h>

#include <QTemporaryDir>
#include <QThread>

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/forms/zel_grid_box.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/scramblers.h"
#include "framework/grids/zelvar_cx_grid.h"
#include "module/common/stored_password.h"
#include "framework/controls/db_number.h"
#include "framework/controls/key_edit.h"
#include "module/entry/frm_donemsel_katki_atama.h"
#include "module/entry/puan_bil_form.h"
#include "module/pension/frm_bem_katilim.h"
#include "module/pension/frm_bem_sirket.h"
#include "module/pension/frm_bem_tahsilat_rapor.h"
#include "module/pension/frm_toplu_cik_sorgu.h"
#include "module/pension/frm_toplu_deg_sorgu.h"
#include "module/pension/frm_toplu_ekle_sorgu.h"
#include "module/period/tests/transfer_desktop.h"
#include "module/shell/table_editor_parts.h"
#include "platform/controls/menu.h"
#include "platform/services/json.h"
#include "platform/services/settings_registry.h"
#include "platform/services/whole_file.h"
#include "platform/components/guarded.h"
#include "tests/support/report_user.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The sample company in January 2025, with two pension companies. The contribution is paid by deduction 6.
class Pension : public testing::Test, protected TransferDesktop {
protected:
    // The values in YEDEK9 are the contracts: S1 comes back in document names such as
    // BEMTAHSILAT20250301S1 and S2 as the GroupPolicyNumber of the second company. UCRETODEMEGUNU
    // is the day of payment, so the 30 of company A decides the pay days expected below.
    Pension() : TransferDesktop(CreateSampleCompany, Recorded) {
        Write(
            u"INSERT INTO BEMSIRKET (KODU, ISMI, YEDEK9, UCRETODEMEGUNU) VALUES ('A', 'ÖNCÜ', 'S1', 30), "
            "('B', 'İKİNCİ', 'S2', 1)");
    }

    // Selecting everything first makes the typed text replace the old one. Typing nothing would
    // leave the old text, hence Delete for an empty value. Tab then leaves the field, which is
    // when the form checks the value or loads a record. Dates are typed as digits only: 02012025
    // is shown as 02.01.2025.
    static void Fill(TCustomEdit& edit, const QString& text) {
        edit.SetFocus();
        edit.SelectAll();
        text.isEmpty() ? Press("Delete") : Type(text);
        Press("Tab");
    }
    // Entering this control is what makes the form store its record. If the form refuses, the
    // focus goes back to the field at fault, so tests check Focused() after this call.
    static void Save(TWinControl& shadow) {
        shadow.SetFocus();
        Settle();
    }
    // Bypasses the form and its checks, so a test can set up periods that the form might refuse.
    // The contribution is 3 with company A. An end date also sets STATUS to 3 instead of 1. The
    // first and last months of collection (TAHBASYIL, TAHBITAY and the like) stay unset; a test
    // that needs them must update them itself.
    void AddParticipation(const QString& employee, const char* start, const char* end = nullptr, int reason = 0) {
        Change(
            Sql(u"INSERT INTO TBLBEMKATILIM (ISYERI, SICILNO, BASTARIH, BITTARIH, BITNEDENI, KATKITIPI, DEGERI, "
                "SIGORTASIRKETI, FONTIPI, STATUS) VALUES ('01', %1, %2, %3, %4, 0, 3, 'A', 0, %5)",
                employee, QString::fromLatin1(start),
                end ? SqlValue(QString::fromLatin1(end)) : SqlValue(Raw(u"NULL"_s)), reason, end ? 3 : 1));
    }
    // Sorted by employee and start, so that the expected rows have a fixed order. Cells are
    // separated by | and a missing value reads NULL.
    QStringList ReadPeriods(const QString& columns = u"SICILNO, BASTARIH, BITTARIH, STATUS"_s) {
        return Rows(u"SELECT %1 FROM TBLBEMKATILIM ORDER BY SICILNO, BASTARIH"_s.arg(columns));
    }
    // Employee and start date together identify a period. If one with that start exists, the form
    // loads it for correction; otherwise a new one begins. The employee must come first.
    static void Begin(TfrmBEMKatilim& form, const QString& employee, const QString& start) {
        Fill(*form.SicilNo, employee);
        Fill(*form.bastarih, start);
    }

    // Ticks these employees in the next selection box, or all that can be ticked. All employees in the box are copied
    // to `offered_`.
    void TickInNextBox(const QStringList& employees = {}) {
        // This runs only when the box is shown, after the helper has returned. The list is
        // therefore captured by value.
        User.Form([=, this](TForm& shown) {
            auto& box = dynamic_cast<TfrmZelGridBox&>(shown);
            TcxGridTableView& view = *box.Grd->View();
            offered_.clear();
            for (int record = 0; record < view.RecordCount(); ++record) {
                offered_.append(view.Value(record, 1).ToText());
                if (employees.contains(offered_.last())) view.SetEditValue(record, *view.Column(0), true);
            }
            // Only an empty list ticks everybody. A list whose names match no row ticks nobody,
            // which lets a test look at the offer without changing anything.
            if (employees.isEmpty()) ClickOn(*box.btnTumunuSec);
            KeepPicture(box, "pension_choice");
            ClickOn(*box.btnTamam);
        });
    }
    // Queues the filling and confirming of a dialog of the given type. If another form appears
    // instead, the cast to a reference throws, so a wrong order of dialogs can't go unnoticed.
    // `fill` is copied because it runs after this function has returned.
    template <class Dialog>
    void Answer(std::function<void(Dialog&)> fill) {
        User.Form([fill](TForm& shown) {
            auto& dialog = dynamic_cast<Dialog&>(shown);
            fill(dialog);
            KeepPicture(dialog, Dialog::staticMetaObject.className());
            ClickOn(*dialog.TamamBtn);
        });
    }
    // `lastDay` ends the old period, and the period with the new rate starts on the day after:
    // 31122024 gives a new one from 2025-01-01. The employees must be selected before the dialog
    // for date and rate appears, then come the confirmation and the closing message.
    void RaiseContribution(TfrmBEMKatilim& form, const QStringList& employees, const QString& lastDay,
                           const QString& rate) {
        TickInNextBox(employees);
        Answer<TfrmTopluDegSorgu>([=](auto& dialog) { Fill(*dialog.BitTar, lastDay), Fill(*dialog.degeri, rate); });
        User.Box(mrYes).Box(mrOk);
        form.opluKatkPayDeiiklii1->Click();
    }
    void End(TfrmBEMKatilim& form, const QString& employee, const QString& lastDay, int reason) {
        TickInNextBox({employee});
        Answer<TfrmTopluCikSorgu>([=](auto& dialog) {
            Fill(*dialog.BitTar, lastDay);
            // The list starts with OptedOut, so that reason has index 0. A smaller reason would
            // give a negative index.
            dialog.bitnedeni->SetItemIndex(reason - OptedOut);
        });
        User.Box(mrYes).Box(mrOk);
        form.opluKatlmcSistemdenkar1->Click();
    }
    // Turns the participations into amounts of deduction 6 for the current month. The collection
    // report reads those amounts, so this has to run before it, and again after participations
    // have changed.
    void Assign(TfrmBEMKatilim& form) {
        Answer<TfrmDonemselKatkiAtama>([](auto& dialog) { Fill(*dialog.kesno, u"6"_s); });
        User.Box(mrYes).Box(mrOk);
        form.DnemselKatkPaylarnOlutur1->Click();
    }
    // Works for both reports. The group for collections is visible only in the collection report,
    // and only there a deduction has to be added to the list with the button; the status query
    // needs none.
    TfrmBEMTahsilatRapor& OpenReport(TMenuItem& item) {
        item.Click();
        Settle();
        auto& form = dynamic_cast<TfrmBEMTahsilatRapor&>(*Screen().ActiveForm());
        form.OnSorguPCont->SetActivePage(form.genel_kisit);
        if (form.GrpTahsilat->Visible()) {
            form.OncekiKesNo->SetText(u"6"_s);
            ClickOn(*form.IncBtn);
        }
        return form;
    }
    // Skips the heading row and picks cells by columns counted from 1, whereas section() counts
    // from 0. The total row stays in the result with empty cells, for example ||3.495,00.
    static QStringList Columns(const QStringList& rows, std::initializer_list<int> columns) {
        QStringList picked;
        for (const QString& row : rows.mid(1)) {
            QStringList cells;
            for (const int column : columns) cells.append(row.section(u'|', column - 1, column - 1));
            picked.append(cells.join(u'|'));
        }
        return picked;
    }
    // Returns the "request" part of the document stored under this name. It expects one to exist;
    // after a run that keeps earlier documents, the name alone doesn't tell them apart.
    Json Document(const QString& name) {
        const Variant stored =
            Company.Database.Value(Sql(u"SELECT LDATA FROM AIPINSFIRMDATA WHERE OFILENAME = %1", name));
        return ParseJson(QString::fromLatin1(stored.ToBytes()))["request"];
    }

    // Replaced whenever a box queued by TickInNextBox is shown. Read it after the click that opens
    // the box, not after the call that queues it.
    QStringList offered_;
};

TEST_F(Pension, LoginIsStoredEncryptedAndNotTakenOverByNextCompany) {
    auto& form = Open<TfrmBEMSirket>(262);
    Fill(*form.kodu, u"C"_s);
    Fill(*form.UYGANAHTARI, u"gizli-anahtar-0123-4567-89abcdef0123"_s);
    Fill(*form.kulisim, u"ayşe"_s);
    // 31 is refused and the focus stays in the field; 30 is the highest day tried that is
    // accepted.
    Fill(*form.UCRETODEMEGUNU, u"31"_s);
    EXPECT_TRUE(form.UCRETODEMEGUNU->Focused());
    Fill(*form.UCRETODEMEGUNU, u"30"_s);
    KeepPicture(form, "pension_company");
    // Leaving this field stores the record, so no Save follows. The apostrophe checks that a
    // password with a quote survives the way into the database and back.
    Fill(*form.kulsifre, u"gizli'1"_s);
    const QString stored = Read(u"SELECT UYGANAHTARI, KULISIM, KULSIFRE FROM BEMSIRKET WHERE KODU = 'C'");
    EXPECT_FALSE(stored.contains(u"ayşe") || stored.contains(u"gizli"));

    // Entering the code again loads the stored row, which must show the readable values although
    // the table holds none of them.
    Fill(*form.kodu, u"C"_s);
    EXPECT_EQ(form.kulsifre->Text(), u"gizli'1"_s);
    EXPECT_EQ(form.UYGANAHTARI->Text(), u"gizli-anahtar-0123-4567-89abcdef0123"_s);
    // C is still shown when D is entered. Its password must not end up in the new row, and the day
    // of payment must fall back to 1 instead of keeping C's 30.
    Fill(*form.kodu, u"D"_s);
    Fill(*form.ismi, u"YENİ"_s);
    Save(*form.GolgeText);
    EXPECT_EQ(
        Read(u"SELECT COUNT(*) FROM BEMSIRKET WHERE KODU = 'D' AND ISNULL(KULSIFRE, '') = '' AND UCRETODEMEGUNU = 1"),
        u"1"_s);
    // Creating D must not write to the row of C either.
    EXPECT_EQ(Read(u"SELECT UYGANAHTARI, KULISIM, KULSIFRE FROM BEMSIRKET WHERE KODU = 'C'"), stored);
}

// Choosing a firm type proposes server address and key from the registry. Going down the list with
// the keyboard passes other types, and what they proposed must disappear when the next one is
// reached.
TEST_F(Pension, FirmTypePassedInListLeavesNoProposedValues) {
    const auto set = [](const QString& name, const QString& value) {
        RegistryKey::Create(RegistryRoot::Machine, SuiteRegistryKey.toString()).WriteText(name, value);
    };
    set(u"BesAgesaSunucusu"_s, u"https://a"_s);
    set(u"BesAgesaAnahtari"_s, ScrambleTextDir(u"anahtar"_s, true));
    set(u"BesAllianzSunucusu"_s, u"https://c"_s);
    auto& form = Open<TfrmBEMSirket>(262);
    Fill(*form.kodu, u"C"_s);
    Fill(*form.OTURUMADRESI, u"https://kendi"_s);
    form.firmatipi->SetFocus();
    while (form.firmatipi->Text() != u"AGESA"_s) Press("Down");
    EXPECT_EQ(form.UYGANAHTARI->Text(), u"anahtar"_s);
    while (form.firmatipi->Text() != u"Allianz"_s) Press("Down");
    Save(*form.GolgeText);
    // The key of the type passed on the way is gone, the address belongs to the final type, and
    // the session address typed by the clerk is untouched.
    EXPECT_EQ(Read(u"SELECT UYGANAHTARI, URLADRESI, OTURUMADRESI FROM BEMSIRKET WHERE KODU = 'C'"),
              u"NULL|https://c/OnewebAutoEnrollment/yuzo-rest/|https://kendi"_s);
}

// `firstYearOfBirth` is the earliest year that is still young enough. The entry date matters, as 1
// March and 27 December 2018 give 1972 and 1973. The start of enrolment matters too: for the same
// entry in 2010 the year moves from 1972 to 1980 when the company starts in 2019 instead of 2018.
TEST_F(Pension, AgeLimitDependsOnEntryAndCompanysEnrolmentStart) {
    const struct {
        TDateTime start, entry;
        int firstYearOfBirth;
    } cases[] = {{EncodeDate(2018, 1, 1), EncodeDate(2018, 3, 1), 1972},
                 {EncodeDate(2018, 1, 1), EncodeDate(2010, 3, 1), 1972},
                 {EncodeDate(2018, 1, 1), EncodeDate(2018, 12, 27), 1973},
                 {EncodeDate(2019, 1, 1), EncodeDate(2019, 1, 2), 1974},
                 {EncodeDate(2019, 1, 1), EncodeDate(2010, 3, 1), 1980}};
    PensionScheme scheme;
    for (const auto& [start, entry, year] : cases) {
        scheme.enrolmentStart = start;
        // The last day of the year before and the first day of the year lie on either side of the
        // limit, so a shift by a single day fails the test.
        EXPECT_TRUE(scheme.IsTooOld(EncodeDate(year - 1, 12, 31), entry)) << year;
        EXPECT_FALSE(scheme.IsTooOld(EncodeDate(year, 1, 1), entry)) << year;
    }
}

TEST_F(Pension, PeriodCanBeEnteredEndedAndReopened) {
    auto& form = Open<TfrmBEMKatilim>(263);
    Begin(form, u"1001"_s, u"02012025"_s);
    // 2,5 lies below the minimum and 2000 is far too high for a rate. Both must be refused with
    // the focus back in the field, and nothing may be stored.
    for (const QString& rate : {u"2,5"_s, u"2000"_s}) {
        Fill(*form.degeri, rate);
        Save(*form.GolgeText);
        EXPECT_TRUE(form.degeri->Focused());
    }
    Fill(*form.degeri, u"3,5"_s);
    Save(*form.GolgeText);
    const QString all =
        u"TAHBASYIL, TAHBASAY, DEGERI, SIGORTASIRKETI, BITTARIH, BITNEDENI, ISNULL(TAHBITAY, 0), STATUS"_s;
    // The first month of collection, 2025 and 1, is derived from the start date 2 January 2025.
    EXPECT_THAT(ReadPeriods(all), ElementsAre(u"2025|1|3.5|A|NULL|0|0|1"_s));

    // The employee alone is enough to bring up his existing period, including its start.
    Fill(*form.SicilNo, u"1001"_s);
    EXPECT_EQ(form.bastarih->Text(), u"02.01.2025"_s);
    Fill(*form.bittarih, u"15022025"_s);
    Save(*form.GolgeText);
    // An end date without a reason is refused. Typing C then picks the entry starting with that
    // letter, which is stored as 2.
    EXPECT_TRUE(form.bitnedeni->Focused());
    Type(u"C"_s);
    KeepPicture(form, "pension_participation");
    Save(*form.GolgeText);
    EXPECT_THAT(ReadPeriods(all), ElementsAre(u"2025|1|3.5|A|2025-02-15|2|2|3"_s));

    // Removing the end date also clears the reason and the last month of collection. The status
    // becomes 2, not 1 as for a period that was never ended.
    Begin(form, u"1001"_s, u"02012025"_s);
    Fill(*form.bittarih, {});
    Save(*form.GolgeText);
    EXPECT_THAT(ReadPeriods(all), ElementsAre(u"2025|1|3.5|A|NULL|0|0|2"_s));
}

TEST_F(Pension, PeriodKeepsAgreedContributionAfterMinimumHasRisen) {
    AddParticipation(u"1001"_s, "2024-01-01");
    // The minimum is now above the agreed 3. A change to 3,5 is refused since it is still below 4,
    // but the old 3 must remain acceptable, or the period could no longer be ended.
    Write(u"UPDATE TBLGLOB SET BEMORAN = 4");
    auto& form = Open<TfrmBEMKatilim>(263);
    Fill(*form.SicilNo, u"1001"_s);
    Fill(*form.degeri, u"3,5"_s);
    Save(*form.GolgeText);
    EXPECT_TRUE(form.degeri->Focused());
    Fill(*form.degeri, u"3"_s);
    Fill(*form.bittarih, u"20012025"_s);
    form.bitnedeni->SetFocus();
    Type(u"C"_s);
    Save(*form.GolgeText);
    EXPECT_THAT(ReadPeriods(u"DEGERI, BITTARIH, BITNEDENI"_s), ElementsAre(u"3|2025-01-20|2"_s));

    // A colleague ends the period of 1002 while it is shown here as open.
    AddParticipation(u"1002"_s, "2024-01-01");
    // The period has to be loaded before the colleague's update, so that the form holds outdated
    // values. Saving must write only the rate that was changed here; writing the whole record
    // would reopen the period.
    Fill(*form.SicilNo, u"1002"_s);
    Write(u"UPDATE TBLBEMKATILIM SET BITTARIH = '2025-01-20', BITNEDENI = 3, STATUS = 3 WHERE SICILNO = '1002'");
    Fill(*form.degeri, u"5"_s);
    Save(*form.GolgeText);
    EXPECT_EQ(Read(u"SELECT DEGERI, BITNEDENI, STATUS FROM TBLBEMKATILIM WHERE SICILNO = '1002'"), u"5|3|3"_s);
}

// The card knows only the entry on 3 March 2025. The earlier employment until 20 January is found
// in TBLGIRCIK, so an end on that day must be accepted although it lies before the entry on the
// card.
TEST_F(Pension, ReopenedMonthCanEndPeriodOfEmployeeWhoReturnedLater) {
    AddParticipation(u"1001"_s, "2024-01-01");
    Write(
        u"UPDATE TBLSICIL SET GIRISTAR = '2025-03-03' WHERE SICILNO = '1001'; DELETE FROM TBLGIRCIK; INSERT INTO "
        "TBLGIRCIK (ISYERI, SICILNO, GIRISTAR, CIKISTAR) VALUES ('01', '1001', '2015-09-01', '2025-01-20')");
    auto& form = Open<TfrmBEMKatilim>(263);
    Fill(*form.SicilNo, u"1001"_s);
    Fill(*form.bittarih, u"20012025"_s);
    form.bitnedeni->SetFocus();
    Type(u"C"_s);
    Save(*form.GolgeText);
    EXPECT_THAT(ReadPeriods(u"BITTARIH, BITNEDENI"_s), ElementsAre(u"2025-01-20|2"_s));
}

TEST_F(Pension, ClosingWindowAsksBeforeDroppingNewPeriod) {
    auto& form = Open<TfrmBEMKatilim>(263);
    // Closing may destroy the form, which would leave the reference dangling. The handle can still
    // be looked up afterwards.
    const qint32 handle = HandleOf(&form);
    Begin(form, u"1001"_s, u"02012025"_s);
    User.Box(mrNo);
    Press("Escape");
    ASSERT_TRUE(ObjectOf<TForm>(handle));
    // After No the window must still hold the typed values, as they are stored here without being
    // entered again. The next Escape finds nothing unsaved and closes without a question.
    Save(*form.GolgeText);
    EXPECT_THAT(ReadPeriods(), ElementsAre(u"1001|2025-01-02|NULL|1"_s));
    Press("Escape");
    Settle();
    EXPECT_FALSE(ObjectOf<TForm>(handle));
}

TEST_F(Pension, RefusesPeriodsThatOverlapOrAreNotAllowed) {
    AddParticipation(u"1001"_s, "2024-01-01", "2024-05-31", Suspended);
    AddParticipation(u"1001"_s, "2024-09-01");
    AddParticipation(u"1002"_s, "2024-01-01", "2024-05-15", OptedOut);
    const QStringList before = ReadPeriods();
    // 1001 has an open period since September 2024, so neither a new period nor the reopening of
    // the one from January is possible. 1002's last period ended on 15 May with company A: a start
    // on 20 May fails because of company B, and one on 15 May because it must lie after the last
    // end.
    const struct {
        QString employee, start, company;
        const char* refusal;
    } cases[] = {{u"1001"_s, u"01012025"_s, u"A"_s, "Bitiş tarihi boş olan"},
                 {u"1001"_s, u"01012024"_s, u"A"_s, "Bitiş tarihi boş olan"},
                 {u"1002"_s, u"20052024"_s, u"B"_s, "başka bir sigorta şirketi"},
                 {u"1002"_s, u"15052024"_s, u"A"_s, "en son verilen bitiş"},
                 {u"1004"_s, u"01012025"_s, u"A"_s, "tc kimlik numarası"},
                 {u"1012"_s, u"01012025"_s, u"A"_s, "45 yaşını"},
                 {u"1007"_s, u"20012025"_s, u"A"_s, "15.01.2025 tarihinde işten ayrılmış"}};
    auto& form = Open<TfrmBEMKatilim>(263);
    for (const auto& [employee, start, company, refusal] : cases) {
        Begin(form, employee, start);
        Fill(*form.sigortasirketi, company);
        Fill(*form.bittarih, {});
        User.Box(mrNo);
        Save(*form.GolgeText);
        EXPECT_THAT(User.Shown.value(User.Shown.size() - 1).toStdString(), HasSubstr(refusal));
        // Drops the refused entry, so the next case starts without unsaved values.
        form.QBemKatilim->Cancel();
    }
    EXPECT_EQ(ReadPeriods(), before);
}

TEST_F(Pension, CorrectedPeriodMustNotOverlapLaterOne) {
    AddParticipation(u"1001"_s, "2024-01-01", "2024-05-31", Suspended);
    AddParticipation(u"1001"_s, "2024-07-01", "2024-08-31", Suspended);
    AddParticipation(u"1001"_s, "2024-11-01");
    auto& form = Open<TfrmBEMKatilim>(263);
    // Changes only the end of an existing period and returns the ends of all three, ordered by
    // start. Cancel discards what was refused, so a refused call returns the same ends as before.
    const auto endAt = [&](const QString& start, const QString& end) {
        Begin(form, u"1001"_s, start);
        Fill(*form.bittarih, end);
        Save(*form.GolgeText);
        form.QBemKatilim->Cancel();
        return Read(u"SELECT BITTARIH FROM TBLBEMKATILIM ORDER BY BASTARIH");
    };
    // 15 June is accepted because the next period starts on 1 July. An end on 1 July itself
    // already overlaps, as both days count. The middle period is tested against the open one from
    // 1 November in the same way.
    EXPECT_EQ(endAt(u"01012024"_s, u"15062024"_s), u"2024-06-15 2024-08-31 NULL");
    User.Box(mrOk);
    EXPECT_EQ(endAt(u"01012024"_s, u"01072024"_s), u"2024-06-15 2024-08-31 NULL");
    EXPECT_THAT(User.Shown.last().toStdString(), HasSubstr("01.07.2024 tarihinde başlayan"));
    User.Box(mrOk);
    EXPECT_EQ(endAt(u"01072024"_s, u"15112024"_s), u"2024-06-15 2024-08-31 NULL");
}

TEST_F(Pension, BulkEnrolmentOffersOnlyEligibleEmployees) {
    AddParticipation(u"1001"_s, "2024-01-01");
    AddParticipation(u"1002"_s, "2024-01-01", "2024-02-15", OptedOut);
    AddParticipation(u"1003"_s, "2024-01-01", "2025-01-20", Suspended);
    Write(u"UPDATE TBLSICIL SET SSK_DURUM = 'C' WHERE SICILNO = '1006'");     // an apprentice when hired, but not today
    Write(u"UPDATE TBLSICILAY SET SSK_DURUM = NULL WHERE SICILNO = '1007'");  // imported, so the card's status counts
    // She leaves before the start on 15 January that is entered below, while 1003's old period
    // runs until 20 January. Both can be ticked but must be refused with their own reason.
    Write(u"UPDATE TBLSICIL SET CIKISTAR = '2025-01-10' WHERE SICILNO = '1011'");
    auto& form = Open<TfrmBEMKatilim>(263);
    // No to the first question leaves out 1002, who opted out earlier. The second run answers Yes,
    // and 1002 is offered.
    User.Box(mrNo).Box(mrYes);
    TickInNextBox();
    Answer<TfrmTopluEkleSorgu>([](auto& dialog) { Fill(*dialog.BasTar, u"15012025"_s); });
    User.Form([](TForm& shown) {
        const TcxGridTableView& view = *dynamic_cast<TfrmZelGridBox&>(shown).Grd->View();
        // Stops here if the count differs, since the lines below read both rows by position.
        ASSERT_EQ(view.RecordCount(), 2);
        EXPECT_EQ(view.Value(1, 0).ToText() + u' ' + view.Value(1, 4).ToText(),
                  u"1011 Personel 10.01.2025 tarihinde işten ayrılmış"_s);
        EXPECT_EQ(view.Value(0, 0).ToText(), u"1003"_s);
        EXPECT_EQ(view.Value(0, 4).ToText(), u"Verilen Başlangıç Tarihi Uygun Değil"_s);
    });
    form.opluKatlmcEkle1->Click();
    // Employees 1004, 1005, 1010 and 1012 are too old, 1013 is an apprentice, and 1014 has left.
    EXPECT_EQ(
        Read(u"SELECT SICILNO FROM TBLBEMKATILIM WHERE BASTARIH = '2025-01-15' AND TAHBASAY = 1 AND DEGERI = 3 AND "
             "STATUS = 1 AND ISYERI = '01' ORDER BY 1"),
        u"1006 1007 1008 1009"_s);

    User.Box(mrYes);
    // Nobody has this number, so the box only records its offer. Those enrolled a moment ago have
    // open periods and must be missing from it.
    TickInNextBox({u"none"_s});
    form.opluKatlmcEkle1->Click();
    EXPECT_THAT(offered_, ElementsAre(u"1002"_s, u"1003"_s, u"1011"_s));

    TickInNextBox({u"1001"_s});
    User.Box(mrYes).Box(mrOk);
    form.opluKatlmcSil1->Click();
    EXPECT_EQ(Read(u"SELECT SICILNO FROM TBLBEMKATILIM WHERE SICILNO < '1004' ORDER BY 1"), u"1002 1003"_s);
}

// Ending the old period and starting the new one must succeed or fail together. Otherwise the
// employee would be left with no open period, or with two.
TEST_F(Pension, ChangeWithHistoryLeavesOneOpenPeriodEvenIfItFails) {
    AddParticipation(u"1001"_s, "2024-01-01");
    auto& form = Open<TfrmBEMKatilim>(263);
    RaiseContribution(form, {u"1001"_s}, u"31122024"_s, u"4,5"_s);
    const QString columns = u"BASTARIH, BITTARIH, BITNEDENI, TAHBASYIL, TAHBASAY, DEGERI, STATUS"_s;
    const QStringList changed = {u"2024-01-01|2024-12-31|4|NULL|NULL|3|3"_s, u"2025-01-01|NULL|NULL|2025|1|4.5|1"_s};
    EXPECT_EQ(ReadPeriods(columns), changed);

    // Makes the storing of the follow-on period fail. The periods must then be the same as before
    // the attempt, and the employee must appear in the list of changes that couldn't be made.
    Break(u"INSERT INTO BEMKATILIM"_s);
    TickInNextBox();
    Answer<TfrmTopluDegSorgu>([](auto& dialog) { Fill(*dialog.BitTar, u"31012025"_s), Fill(*dialog.degeri, u"5"_s); });
    User.Box(mrYes).Form([](TForm& shown) { EXPECT_TRUE(shown.Caption().contains(u"Yapılamayan")); });
    form.opluKatkPayDeiiklii1->Click();
    EXPECT_EQ(ReadPeriods(columns), changed);
}

TEST_F(Pension, ClerkWithoutEditRightIsRefusedEveryBulkChange) {
    AddParticipation(u"1001"_s, "2024-01-01");
    Allow(263, {.view = u'E'});
    auto& form = Open<TfrmBEMKatilim>(263);
    for (TMenuItem* item : {form.opluKatlmcEkle1, form.opluKatlmcSil1, form.opluKatlmcSistemdenkar1,
                            form.opluKatkPayDeiiklii1, form.DnemselKatkPaylarnOlutur1}) {
        // A refusal may end in EAbort, which is caught so that the remaining commands are tried
        // too. The count at the end shows one message for each of the five.
        User.Box(mrOk);
        try {
            item->Click();
        } catch (const EAbort&) {
        }
    }
    EXPECT_EQ(User.Shown.size(), 5);
}

TEST_F(Pension, ClerkWithoutRightForMonthIsRefusedBulkChanges) {
    // All four rights for the window are granted, so the refusal can only come from the date. The
    // message must name workplace and month.
    Allow(263, {.view = u'E', .insert = u'E', .edit = u'E', .remove = u'E'}, EncodeDate(2030, 1, 1));
    auto& form = Open<TfrmBEMKatilim>(263);
    for (TMenuItem* command : {form.DnemselKatkPaylarnOlutur1, form.opluKatlmcEkle1, form.opluKatlmcSil1}) {
        User.Box(mrOk);
        Guarded([&] { command->Click(); });
        EXPECT_EQ(User.Shown.last(), u"01 işyerinde Ocak 2025 ayı için yetkiniz yok. Sistem yöneticinize başvurunuz.");
    }
}

// The contribution is three per cent of the insured earnings, in whole liras. Employees 1001, 1006 and 1008 earn
// 42,000, 38,000 and 36,500 a month.
TEST_F(Pension, ContributionsOfThreeMonthsAreDeductedAndReported) {
    // Accounts that already have a line for deduction 6 are skipped, so none gets it twice.
    Write(
        u"INSERT INTO TBLHESAPDET (ISYERI, HESAPKODU, YIL, AY, AYICI, TIP, SIRA_NO, CARPAN) SELECT ISYERI, HESAPKODU, "
        u"YIL, AY, "
        "AYICI, 3, 6, 'B' FROM TBLHESAP H WHERE NOT EXISTS (SELECT * FROM TBLHESAPDET D WHERE D.ISYERI = H.ISYERI AND "
        "D.HESAPKODU = H.HESAPKODU AND TIP = 3 AND SIRA_NO = 6)");
    Write(u"DELETE FROM TBLHESAPDET WHERE TIP = 2");
    Transfer();
    for (const QString& employee : {u"1001"_s, u"1006"_s, u"1008"_s}) AddParticipation(employee, "2025-02-01");
    // The same employee number at another workplace, with 9 per cent. If the workplace were
    // ignored, 1001 might pay 3,780 instead of 1,260.
    Write(
        u"INSERT INTO TBLBEMKATILIM (ISYERI, SICILNO, BASTARIH, KATKITIPI, DEGERI, SIGORTASIRKETI) VALUES ('02', "
        "'1001', '2024-01-01', 0, 9, 'A')");
    // Runs a month's whole cycle: assigns the contributions, creates report and document, and
    // returns employee, status and amount. The rows are read before the windows are closed.
    const auto collected = [&](TfrmBEMKatilim& form) {
        Assign(form);
        auto& selection = OpenReport(*form.ahsilatDosyasOlutur1);
        selection.cbOnlineOlus->SetChecked(true);
        KeepPicture(selection, "pension_report");
        TRaporForm& report = RunReport(selection);
        const QStringList rows = RowsOf(report);
        EXPECT_GT(report.RaporBook->PageCount(), 1) << "On one page nobody can read it";
        for (TForm* window : std::initializer_list<TForm*>{&report, &selection, &form}) window->Close();
        Settle();
        return Columns(rows, {8, 17, 23});
    };
    // 42,000, 38,000 and 36,500 at three per cent give 1,260, 1,140 and 1,095, together 3,495.
    EXPECT_THAT(collected(Open<TfrmBEMKatilim>(263)),
                ElementsAre(u"1001|Yeni Giren|1.260,00"_s, u"1006|Yeni Giren|1.140,00"_s, u"1008|Yeni Giren|1.095,00"_s,
                            u"||3.495,00"_s));
    Transfer();
    auto& march = Open<TfrmBEMKatilim>(263);
    RaiseContribution(march, {u"1001"_s}, u"28022025"_s, u"5"_s);
    // 1006 ends before March begins and disappears from the March report. 1008 ends during March,
    // so she still pays 1,095 and is reported as leaving. With 5 per cent of 42,000 for 1001 the
    // total is 3,195.
    End(march, u"1006"_s, u"28022025"_s, Suspended);
    End(march, u"1008"_s, u"20032025"_s, OptedOut);
    EXPECT_THAT(collected(march),
                ElementsAre(u"1001|Mevcut Çalışan|2.100,00"_s, u"1008|Cayma|1.095,00"_s, u"||3.195,00"_s));
    Json request = Document(u"BEMTAHSILAT20250301S1"_s);
    EXPECT_EQ(request["collectionPeriod"], "2025-03");
    // The day of payment falls in the month after the collection: day 30 of company A gives 30
    // April for March.
    EXPECT_EQ(request["payDay"], "2025-04-30");
    Json raised = request["customerInfo"][0], left = request["customerInfo"][1];
    EXPECT_EQ(raised["name"], "AYŞE");
    EXPECT_EQ(raised["policyStatus"], 2);
    // The raise started a new period on 1 March, but it only continues the earlier one. The
    // document therefore names the first start, and 1001 counts as an existing participant, not as
    // a new one.
    EXPECT_EQ(raised["startDate"], "2025-02-01");
    EXPECT_EQ(raised["amount"], 2100);
    EXPECT_EQ(raised["sgkRegistrationNumber"].get<std::string>().size(), 26u);
    EXPECT_EQ(left["policyStatus"], 5);
    EXPECT_EQ(left["quitDate"], "2025-03-20");

    Transfer();
    EXPECT_THAT(collected(Open<TfrmBEMKatilim>(263)), ElementsAre(u"1001|Mevcut Çalışan|2.100,00"_s, u"||2.100,00"_s));
    // The three months together: 3,495 + 3,195 + 2,100 = 8,790.
    EXPECT_EQ(Read(u"SELECT SUM(TUTAR) FROM TBLPUANTAJ WHERE AY > 1 AND TIP = 3 AND SIRA_NO = 6"), u"8790"_s);
}

TEST_F(Pension, TypedContributionIsReportedWithAgreedRate) {
    Write(u"UPDATE TBLHESAPDET SET CARPAN = 'B' WHERE TIP = 3 AND SIRA_NO = 6");
    for (const QString& employee : {u"1001"_s, u"1006"_s}) AddParticipation(employee, "2024-01-01");
    Assign(Open<TfrmBEMKatilim>(263));
    auto& lines = Open<TPuanBilForm>(24);
    // Replaces the assigned amount by a typed one, so it has to come after Assign. The reported
    // rate must still be the agreed 3 per cent, written as 0.03, and not one worked out from the
    // 1,500.
    Fill(*lines.SicNo, u"1001"_s);
    lines.KYKM_tur->SetItemIndex(2);
    Fill(*lines.sira_no, u"6"_s);
    Fill(*lines.tutar, u"1500"_s);
    Press("F5");

    auto& report = OpenReport(*Open<TfrmBEMKatilim>(263).ahsilatDosyasOlutur1);
    report.cbOnlineOlus->SetChecked(true);
    EXPECT_THAT(Columns(RowsOf(RunReport(report)), {8, 22, 23}),
                ElementsAre(u"1001|0,03|1.500,00"_s, u"1006|0,03|1.297,00"_s, u"||2.797,00"_s));
    Json request = Document(u"BEMTAHSILAT20250101S1"_s);
    EXPECT_EQ(request["customerInfo"][0]["amountBaseRate"], 0.03);
}

// Employee 1001 pays for the last time in the month after she has left the scheme. The pension company of 1006 has no
// contract, and that of 1008 doesn't exist any more. The participation of 1009 was deleted after she had paid.
TEST_F(Pension, CollectionNamesPayersWhomItLeavesOut) {
    Write(u"INSERT INTO BEMSIRKET (KODU, ISMI) VALUES ('C', 'ÜÇÜNCÜ')");
    AddParticipation(u"1001"_s, "2024-01-01", "2024-12-20", OptedOut);
    for (const QString& employee : {u"1006"_s, u"1008"_s}) AddParticipation(employee, "2024-01-01");
    // The participation ended in December, but January is set as the last month of collection. She
    // is therefore still reported, and as an existing participant.
    Write(u"UPDATE TBLBEMKATILIM SET TAHBITYIL = 2025, TAHBITAY = 1 WHERE SICILNO = '1001'");
    Write(
        u"UPDATE TBLBEMKATILIM SET SIGORTASIRKETI = CASE SICILNO WHEN '1006' THEN 'C' ELSE 'X' END WHERE SICILNO > "
        "'1001'");
    // An amount without any participation. It can't be assigned to a pension company, so the
    // remark must ask the clerk to enter the participation.
    Write(u"UPDATE TBLPUANTAJ SET TUTAR = 900 WHERE ISYERI = '01' AND SICILNO = '1009' AND TIP = 3 AND SIRA_NO = 6");
    auto& form = OpenReport(*Open<TfrmBEMKatilim>(263).ahsilatDosyasOlutur1);
    // Day 30 doesn't exist in February, so the last day of the month is proposed.
    EXPECT_EQ(form.OdemeTarihi->Text(), u"28.02.2025");
    TRaporForm& report = RunReport(form);
    // Only 1001 and the total row remain. The two whose pension company has no contract or isn't
    // found must be named at the end of the remark, so that their payments don't go missing
    // silently.
    EXPECT_THAT(Columns(RowsOf(report), {8, 17}), ElementsAre(u"1001|Mevcut Çalışan"_s, u"|"_s));
    const QString remark = report.RaporStatus->SimpleText();
    EXPECT_TRUE(remark.contains(u"263 numaralı programda giriniz. Sicil no: 1009 ")) << remark.toStdString();
    EXPECT_TRUE(remark.endsWith(u": 1006, 1008"));
}

TEST_F(Pension, APensionCompanyInUseIsNotDeleted) {
    AddParticipation(u"1001"_s, "2024-01-01");
    auto& form = Open<TfrmBEMSirket>(262);
    for (const auto& [code, companies] : {std::pair{u"A"_s, u"A B"_s}, {u"B"_s, u"A"_s}}) {
        Fill(*form.kodu, code);
        User.Box(mrYes);
        // Only the company in use brings up a second box, the refusal after the confirmation. B
        // has no participants and is deleted at once.
        if (code == u"A") User.Box(mrOk);
        Press("F7");
        EXPECT_EQ(Read(u"SELECT KODU FROM BEMSIRKET ORDER BY 1"), companies);
    }
}

TEST_F(Pension, EachContractGetsDocumentThatSecondRunKeepsOrReplaces) {
    for (const QString& employee : {u"1001"_s, u"1002"_s, u"1003"_s}) AddParticipation(employee, "2024-01-01");
    Write(u"UPDATE TBLBEMKATILIM SET SIGORTASIRKETI = 'B' WHERE SICILNO = '1001'");
    // The CASE has no ELSE, so 1003 alone gets no IBAN. That participant is listed with the reason
    // but left out of the document, which is why S1 contains one person although two belong to it.
    Write(u"UPDATE TBLSICIL SET EMAIL = 'a@b.tr', IBAN_1 = CASE WHEN SICILNO <> '1003' THEN 'TR1' END");
    auto& report = OpenReport(*Open<TfrmBEMKatilim>(263).DurumSorgulamaDosyasOlutur1);
    report.cbOnlineOlus->SetChecked(true);
    EXPECT_THAT(
        Columns(RowsOf(RunReport(report)), {5, 8, 19}),
        ElementsAre(u"S1|1002|Dosyaya yazıldı"_s, u"S1|1003|IBAN tanımlı değil"_s, u"S2|1001|Dosyaya yazıldı"_s));
    EXPECT_EQ(Document(u"BEMSORGULAMA20250101S1"_s)["customerInfo"].size(), 1u);
    // The first answer agrees to go on, the second decides about the stored documents. With No the
    // two new ones join the two old ones, which makes 4; with Yes those 4 are deleted and 2 are
    // written.
    for (const auto& [deletes, documents] : {std::pair{mrNo, u"4"_s}, {mrYes, u"2"_s}}) {
        User.Box(mrYes).Box(deletes);
        report.BringToFront();
        RunReport(report);
        EXPECT_EQ(Read(u"SELECT COUNT(*) FROM AIPINSFIRMDATA"), documents);
    }
}

TEST_F(Pension, ExternalProgramGetsDocumentOnlyByStandardInput) {
    const QTemporaryDir folder;
    RegistryKey settings = RegistryKey::Create(RegistryRoot::Machine, SuiteRegistryKey.toString());
    settings.WriteText(u"BesProgrami"_s, folder.filePath(u"YuzoBes.exe"_s));
    auto& form = Open<TfrmBEMKatilim>(263);
    // Each call meets the next obstacle: first the incomplete settings of company A, then the
    // missing password, and finally the program, which doesn't exist yet at the registered path.
    const auto refusal = [&] {
        User.Box(mrOk);
        ClickOn(*form.btnOnline);
        return User.Shown.last().toStdString();
    };
    EXPECT_THAT(refusal(), HasSubstr("A kodlu"));
    QString password = u"gizli ş"_s;
    // Encrypts the text in place, as the table holds these values encrypted. The document is
    // expected to contain them in readable form again.
    ConvertStoredPassword(password, true);
    Change(Sql(u"UPDATE BEMSIRKET SET YEDEK1 = '2', URLADRESI = 'https://a/api', KULISIM = %1", password));
    EXPECT_THAT(refusal(), HasSubstr("şifre"));
    Change(Sql(u"UPDATE BEMSIRKET SET KULSIFRE = %1, UYGANAHTARI = %1", password));
    EXPECT_THAT(refusal(), HasSubstr("gönderilmedi"));

    const QString program = folder.filePath(u"YuzoBes.exe"_s);
    WriteWholeFile(program, "#!/bin/sh\ncat > \"$0.in\"; mv \"$0.in\" \"$0.$#\"\n");
    QFile::setPermissions(program, QFile::ReadOwner | QFile::ExeOwner);
    ClickOn(*form.btnOnline);
    // The program runs as a separate process, so its file may appear later. The wait ends after
    // 600 times 50 ms, which is 30 seconds.
    for (int wait = 0; wait < 600 && !QFile::exists(program + u".0"_s); ++wait) QThread::msleep(50);
    Json document = ParseJson(QString::fromLatin1(ReadWholeFile(program + u".0"_s)));
    EXPECT_EQ(document["CurrentMonth"], 1);
    EXPECT_EQ(document["PolicyParams"][1]["BesServicePassword"], "gizli ş");
    EXPECT_EQ(document["PolicyParams"][1]["BesApiKey"], "gizli ş");
    EXPECT_EQ(document["PolicyParams"][1]["GroupPolicyNumber"], "S2");
}

}  // namespace
