/*
 * Tests the tools for the record shown in a form: locks, links, the log report, tags, visuals and
 * the link wizard. RecordLock opens an employee card, works the lock window through its button and
 * reads the stored lock from the tables, while its tests switch the session's user to see whom the
 * lock stops. The RecordTools tests call the tools directly and supply the libraries and hooks
 * that some of them need. Answers to windows and boxes are queued in user_ before the call that
 * opens them.
 */
#include "framework/forms/record_tools.h"

#include <QScopedValueRollback>

#include "framework/controls/zel_bit_button.h"
#include "framework/data/xquery.h"
#include "framework/forms/belge_kilitleme_ayarlari.h"
#include "framework/forms/form_visuals.h"
#include "framework/forms/link_form_selection.h"
#include "framework/forms/tests/base_form_fixture.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/messages.h"
#include "framework/grids/zelvar_cx_grid.h"
#include "platform/runtime/code_page.h"

using testing::ElementsAre;

namespace {

void Execute(const QString& statement) { TXQuery(nullptr).Execute(statement); }

// Joins the first field of each row with blanks. No rows give an empty text, which lets the tests
// check that nothing is stored.
QString Column(const QString& select) {
    QStringList values;
    TXQuery query(nullptr);
    for (query.RecSQL(select); !query.Eof(); query.Next()) values.append(query.Field(0)->AsString());
    return values.join(u' ');
}

// Opens the table and moves to one employee. The key consists of workplace and number, so FindKey
// needs its values in the order of MasterFields.
std::unique_ptr<TXQuery> OpenEmployee(TComponent* owner, const QString& table, const QString& number) {
    auto query = std::make_unique<TXQuery>(owner);
    query->TableName = table;
    query->MasterFields()->Append({u"ISYERI"_s, u"SICILNO"_s});
    // With these checks off, a refusal in the tests comes from the lock, and deleting asks no
    // question.
    query->RightChecking = query->DeleteWarning = false;
    query->SQL()->SetText(u"SELECT * FROM "_s + table);
    query->AfterUpdateOpr = auNone;
    query->Open();
    query->FindKey({u"01"_s, number});
    return query;
}

void Change(TXQuery& query, QStringView field, const Variant& value) {
    query.Edit();
    query.FieldByName(field)->SetValue(value);
    query.Post();
}

// The card of employee 1001 is open. User 1 is an administrator, 2 and 3 have a right to the program, 4 has none.
class RecordLock : public BaseForm {
protected:
    RecordLock() {
        company_->SetTblWhrFNValue(u"01"_s);
        // This user has no right to the program and must be missing from the lock window, where
        // Lock expects three users.
        Execute(u"INSERT INTO TBLKULLANP (ISYERI,KULLANICI_NO,KULLANICI_ISIM,ADMINMI) VALUES ('01',4,'X','H')"_s);
        form_ = Open();
        form_->SetCaption(u"Sicil"_s);
        // The form owns the query from here on, so the smart pointer has to let go of it.
        card_ = OpenEmployee(form_, u"SICIL"_s, u"1001"_s).release();
    }
    // Sets the lock of the card as the current user. The work in the window is queued first, and
    // the button that opens it is clicked last. A ticked value of 0 ticks nobody.
    void Lock(TBelgeKilitDurumu state, TBelgeKilitlenecekIslem operation = bkiTumu, int ticked = 0) {
        user_.Form([=](TForm& shown) {
            auto& window = dynamic_cast<TFrmBelgeKilitlemeAyarlari&>(shown);
            // The values of both enumerations serve as item indexes, so their order must match
            // that of the radio buttons.
            window.rgKilitDurumu->SetItemIndex(state);
            window.rgKilitlenecekIslemler->SetItemIndex(operation);
            TcxGridTableView& users = *window.cxgrdBelgeKilitlemeAyarlari->View();
            EXPECT_EQ(users.RecordCount(), 3);
            for (int record = 0; record < users.RecordCount(); ++record) {
                const qint64 user = users.Value(record, 1).ToInt();
                // The row of the current user cannot be edited, so nobody can change their own
                // tick here.
                EXPECT_EQ(users.MayEdit(record, *users.Column(0)), user != Session().Zelvar_User());
                if (user == ticked) users.SetEditValue(record, *users.Column(0), true);
            }
            if (ticked) KeepPicture(window, "lock_settings");
            ClickOn(*window.btnOk);
        });
        // The button belongs to module_ and not to the form. The form is therefore brought to the
        // front and the button's state is refreshed before the click.
        form_->BringToFront();
        Settle();
        module_->UpdateLockButtonEnabled();
        module_->GetButton(NavLock)->Click();
    }
    // Gives the state, a colon and the permitted users, so 2:1 2 is state 2 with users 1 and 2. A
    // colon alone means that both tables are empty.
    static QString Stored() {
        return Column(u"SELECT KILIT_DURUMU FROM LOCKEDDATAMAS"_s) + u':' +
               Column(u"SELECT YETKILI_KULLANICI_NO FROM LOCKEDDATAYETKILILER ORDER BY 1"_s);
    }

    TTestForm* form_;
    TXQuery* card_;
};

TEST_F(RecordLock, IsSetChangedAndRemovedInItsWindow) {
    // User 1 sets the lock and ticks user 2. Both are stored, although user 1 was not ticked.
    Lock(bkdSeciliKullanicilaraAcik, bkiTumu, 2);
    EXPECT_EQ(Stored(), u"2:1 2"_s);
    EXPECT_EQ(form_->Caption(), u"Sicil (Kilitli)"_s);
    Lock(bkdSadeceBanaAcik);
    EXPECT_EQ(Stored(), u"1:1"_s);
    Lock(bkdTumKullanicilardaKilitli);
    EXPECT_EQ(Stored(), u"3:"_s);
    // Sets a lock with a permitted user first, so that the removal has rows to clear in both
    // tables.
    Lock(bkdSadeceBanaAcik);
    Lock(bkdKilitliDegil);
    EXPECT_EQ(Stored(), u":"_s);
    EXPECT_EQ(form_->Caption(), u"Sicil"_s);
}

TEST_F(RecordLock, KeepsItsOwnerWhenAnAdministratorChangesNothing) {
    company_->SetZelvar_User(2);
    Lock(bkdSadeceBanaAcik);
    company_->SetZelvar_User(1);
    // The administrator confirms the same state. The stored user must stay 2 and not become 1.
    Lock(bkdSadeceBanaAcik);
    EXPECT_EQ(Stored(), u"1:2"_s);
}

TEST_F(RecordLock, StopsOtherUsersInEveryQuery) {
    Lock(bkdSeciliKullanicilaraAcik, bkiTumu, 2);
    company_->SetZelvar_User(3);
    company_->SetZelvar_Program(24);
    const QString before = Column(u"SELECT ADI FROM SICIL WHERE SICILNO='1001'"_s);
    EXPECT_THROW(card_->Delete(), EZelvarWarning);
    // The lock was set through SICIL and must hold for this table name as well.
    EXPECT_THROW(Change(*OpenEmployee(nullptr, u"TBLSICIL"_s, u"1001"_s), u"ADI", u"A"_s), EZelvarWarning);
    // Changes the key itself. The lock has to be found by the old number 1001, since there is none
    // for 9.
    EXPECT_THROW(Change(*OpenEmployee(nullptr, u"SICIL"_s, u"1001"_s), u"SICILNO", u"9"_s), EZelvarWarning);
    EXPECT_EQ(Column(u"SELECT ADI FROM SICIL WHERE SICILNO='1001'"_s), before);

    // Another record stays open to user 3, and the locked one to user 2, who was ticked. Both
    // changes must therefore show up below.
    Change(*OpenEmployee(nullptr, u"SICIL"_s, u"1002"_s), u"ADI", u"A"_s);
    company_->SetZelvar_User(2);
    Change(*card_, u"ADI", u"A"_s);
    EXPECT_EQ(Column(u"SELECT SICILNO FROM SICIL WHERE ADI='A' ORDER BY 1"_s), u"1001 1002"_s);
}

TEST_F(RecordLock, AgainstDeletingStillAllowsEditing) {
    Lock(bkdSadeceBanaAcik, bkiSilme);
    company_->SetZelvar_User(3);
    Change(*card_, u"ADI", u"A"_s);
    EXPECT_THROW(card_->Delete(), EZelvarWarning);
    company_->SetZelvar_User(1);
    // Deleting the record takes its lock away too, as the empty result shows.
    card_->Delete();
    EXPECT_EQ(Stored(), u":"_s);
}

TEST_F(RecordLock, OfAnotherUserIsNotOverwritten) {
    company_->SetZelvar_User(2);
    // Made while the record is still free. User 3 locks it afterwards, so LockOrUnLockData has to
    // notice a lock that did not exist when this object was created.
    TBelgeKilitlemeAyarlarEngine late(u"01#$$#1001"_s, Module, 22);
    company_->SetZelvar_User(3);
    Lock(bkdSadeceBanaAcik);
    company_->SetZelvar_User(2);
    // User 2 must not pass as an administrator here, or the refusal would not be a fair check.
    company_->SetAdminMi(false);
    late.KilitDurumu = bkdSadeceBanaAcik;
    EXPECT_THROW(late.LockOrUnLockData(), EZelvarWarning);
    EXPECT_EQ(Stored(), u"1:3"_s);
    // The first condition covers the locked employee 1001, the second names two others. The answer
    // is true only if a locked record is among those selected.
    EXPECT_TRUE(late.KontrolBelge(u"ISYERI='01'"_s));
    EXPECT_FALSE(late.KontrolBelge(u"SICILNO='1002' OR SICILNO='1003'"_s));
}

// Reports a key for its record, with a letter outside ASCII to check that links and reports carry
// it unharmed.
class TKeyedForm : public TTestForm {
public:
    QStringList GetLogKeyData() const override { return key; }
    QStringList key{u"ŞEKER"_s};
};

using RecordTools = BaseForm;

TEST_F(RecordTools, LinkIsCopiedOnlyForProgramsThatLinksCanOpen) {
    TKeyedForm* const form = Open<TKeyedForm>();
    // Emptied first, so that the check after the first attempt cannot be misled by older text.
    Clipboard().Clear();
    user_.Box(mrOk).Box(mrOk);
    GenerateLink(*form, true);
    EXPECT_FALSE(Clipboard().HasText());
    form->SetModAndPrgNo(4, 16);
    GenerateLink(*form, true);
    EXPECT_EQ(user_.Shown.last(), u"ŞEKER kaydının bağlantısı panoya kopyalandı."_s);
    const QString address = Clipboard().AsText();
    ASSERT_TRUE(address.startsWith(u"zelvarapp://"));
    // The prefix has 12 characters. What follows is Base64 of the link's text in an 8-bit
    // encoding, which Decode turns back into Unicode.
    const auto link = TZelFormLink::Deserilize(Decode(QByteArray::fromBase64(address.sliced(12).toLatin1())));
    EXPECT_EQ(link->ToString(), u"STOK_KODUDB=ŞEKER\r\n"_s);
}

TEST_F(RecordTools, LogReportOpensForTheShownRecord) {
    QString asked;
    OfferedLibrary bridge(u"ZelvarFormBridge.dll"_s);
    bridge.Export<void(DataGlobal, int, int, QString)>("DoExecuteZelvarForm", [&](DataGlobal, int, int, QString json) {
        const auto link = TZelFormLink::Deserilize(json);
        // Collects the first seven values of the link, each closed by a bar. The record's key
        // comes last.
        for (int i = 0; i < 7; ++i) asked += link->Item(i)->CtrlValue + u'|';
    });
    LogAc(*Open<TKeyedForm>());
    EXPECT_EQ(asked, u"01.01.1900|31.12.2078|1|301|22|1|ŞEKER|"_s);
}

TEST_F(RecordTools, UnavailableToolsShowAMessage) {
    // Empties both hooks for this test, and the old values return at its end even if a check
    // throws.
    const QScopedValueRollback withoutTags(ShowTagWizard, {});
    const QScopedValueRollback withoutEditor(DesignFormVisuals, {});
    TTestForm* const form = Open();
    user_.Box(mrOk).Box(mrOk).Box(mrOk).Box(mrOk).Box(mrOk);
    ShowTagEditor(*form, TagKind::OfRecord);
    ShowLockSettings(*form);
    form->Perform(WM_SYSCOMMAND, wcTags);
    // Without visuals an administrator is led to the designer, which is not there. The same call
    // by another user reports that the form has none.
    ShowDV(*form);
    company_->SetAdminMi(false);
    ShowDV(*form);
    EXPECT_THAT(user_.Shown,
                ElementsAre(u"Etiket girmek için kayıt seçiniz!"_s, u"Kilitlemek için kayıt seçiniz!"_s,
                            u"Bu program kurulu değil: Etiket Girişi"_s, u"Bu program kurulu değil: Görsel Tasarımı"_s,
                            u"Bu pencere için tanımlı görsel yok."_s));
}

TEST_F(RecordTools, VisualsGetTheValuesOfTheForm) {
    Execute(u"INSERT INTO DWVERISETI (INCKEYNO) VALUES (1)"_s);
    Execute(u"INSERT INTO DWGORSEL (INCKEYNO,KOD,VERISETIID) VALUES (7,'A',1),(8,'B',1)"_s);
    Execute(u"INSERT INTO FORMGORSEL (INCKEYNO,FORMNAME,GORSELID) VALUES (1,'Kart',7),(2,'Kart',8)"_s);
    // The restriction belongs to the first assignment, that of visual 7. Visual 8 must therefore
    // arrive with an empty list.
    Execute(
        u"INSERT INTO FORMGORSELKISIT (FORMGORSELID,SAHA,KAYNAK,KISITDEGERI,OPERATOR) VALUES (1,'NO',0,'No','=')"_s);
    TTestForm* const form = Open([](TBasisZelForm& made) { Add<TEdit>(made, u"No"_s)->SetText(u"1001"_s); });
    // The assignments are found by this name, so it has to be set before ShowDV.
    form->SetName(u"Kart"_s);
    VisualRestrictions shown;
    // Remembers the hook without changing it, so that the function set next is gone after the
    // test.
    const QScopedValueRollback window(ShowFormBazindaGorsel);
    ShowFormBazindaGorsel = [&](TBasisZelForm&, const VisualRestrictions& visuals) { shown = visuals; };
    user_.Box(mrNo).Form([](TForm&) { Press("Return"); });
    ShowDV(*form);
    // The parts are field, operator, source, control and the text that the control holds at that
    // moment, here 1001.
    EXPECT_EQ(shown, (VisualRestrictions{{7, {u"NO|=|0|No|1001"_s}}, {8, {}}}));
}

TEST_F(RecordTools, LinkWizardPicksAProgramAndThenARecord) {
    Execute(u"INSERT INTO PMODUL (MODUL_NO,MODUL_AD) VALUES (16,'1'),(4,'1')"_s);
    Execute(u"INSERT INTO PPROGRAM (MODUL_NO,PROGRAM_NO,PROGRAM_AD) VALUES (16,1,'26'),(4,16,'24')"_s);
    OfferedLibrary lookups(u"ZorpDB.DLL"_s);
    // Answers the choice of a record with code and name, parted by a semicolon. The code contains
    // a blank, which must survive into the description.
    lookups.Export<PickValue>("RCall", [](TLookup, DataGlobal) { return u"UN 1;Un"_s; });
    // The first window is left without a choice and must yield an empty link, not null. The second
    // picks a program, after which the record is asked for.
    user_.Form([](TForm&) {}).Form([](TForm& window) {
        auto& list = *dynamic_cast<TfrmLinkFormSelection&>(window).grdModules;
        KeepPicture(window, "link_wizard");
        list.View()->FocusRecord(list.View()->RecordAt(1));
        Press("Return");
    });
    EXPECT_TRUE(ShowLinkWizard()->EmptyLink());
    const auto link = ShowLinkWizard();
    EXPECT_EQ(link->ModulNo, 4);
    EXPECT_TRUE(link->Description.startsWith(u"UN 1 - "));
}

}  // namespace
