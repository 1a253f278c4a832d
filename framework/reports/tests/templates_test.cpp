/*
 * These tests cover report templates: saved settings of a report form with an owner, rights, an
 * optional default mark and rules that move dates along with the calendar. Templates are saved
 * either directly through the engine or through the dialogs of the form, and are then read back
 * from the tables, the visible list or a reopened form. What a user sees depends on the session,
 * so the order of user switches matters. Dialog answers must be registered before the click that
 * opens the dialog.
 */
#include "framework/controls/form_link.h"
#include "framework/foundation/messages.h"
#include "framework/reports/templates/frm_zelvar_rapor_dinamik_tarih.h"
#include "framework/reports/templates/rap_for_data.h"
#include "framework/reports/templates/rapor_taslak_bilgi_girisi_form.h"
#include "framework/reports/templates/taslak_secim_form.h"
#include "framework/reports/tests/people_selection.h"
#include "platform/runtime/clock.h"
#include "tests/support/template_user.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// With the defaults, the rule gives the date of its policy without moving it by any days.
TRaporTaslakDinamikTarih Rule(TDatePolicy date, TDayPolicy days = dpNone, int constant = 0) {
    TRaporTaslakDinamikTarih rule;
    rule.SetDatePolicy(date);
    rule.SetDayPolicy(days);
    rule.SetConstValue(constant);
    return rule;
}

TEST(DynamicDates, StoredDateRulesFollowCalendar) {
    // 17.05.2023 is a Wednesday, so its week runs from the 15th to the 21st. For the first day,
    // however, a Sunday belongs to the week that follows: the 21st gives the 22nd. Day 5 of the
    // week of Tuesday 30.05 is Friday 02.06. One day before 01.03.2024 is 29.02, as 2024 is a leap
    // year.
    const std::tuple<TRaporTaslakDinamikTarih, const char*, const char*> cases[] = {
        {Rule(dtpFirstDayofWeek), "17.05.2023", "15.05.2023"},
        {Rule(dtpLastDayofWeek), "17.05.2023", "21.05.2023"},
        {Rule(dtpFirstDayofWeek), "21.05.2023", "22.05.2023"},
        {Rule(dtpDayofWeek, dpConst, 5), "30.05.2023", "02.06.2023"},
        {Rule(dtpFirstDayofMonth, dpNegative, 1), "17.03.2024", "29.02.2024"},
        {Rule(dtpLastDayofMonth, dpPozitif, 1), "17.12.2023", "01.01.2024"},
        {Rule(dtpLastDayofYear), "17.05.2023", "31.12.2023"},
        {Rule(dtpDayofMonth, dpConst, 40), "17.05.2023", "31.05.2023"},
    };
    for (const auto& [rule, today, expected] : cases) {
        // Each rule is written and read back before it is calculated, so the stored form is tested
        // too. The time of day is dropped before comparing.
        const auto read = TRaporTaslakDinamikTarihList::Deserialize(TRaporTaslakDinamikTarihList{{rule}}.Serialize());
        EXPECT_EQ(DateToText(std::floor(read.value().at(0).Calculate(TextToDate(QString(today))))), QString(expected));
    }
    // Day 40 gave the 31st in May, yet day 31 is not brought down to 30 in June and raises an
    // error.
    EXPECT_THROW(Rule(dtpDayofMonth, dpConst, 31).Calculate(EncodeDate(2023, 6, 1)), EConvertError);
    // Unreadable text gives no list instead of an exception, so a caller has to check the result.
    EXPECT_FALSE(TRaporTaslakDinamikTarihList::Deserialize(u"{bozuk"_s));
}

class Templates : public PeopleSelection {
protected:
    // User 1 is the administrator. The session is shared by the engine and the forms, so
    // everything after this call acts as the new user until the next switch.
    void SwitchUser(int user, int group = 0) {
        company_->SetAdminMi(user == 1);
        company_->SetZelvar_User(user);
        company_->SetZelvar_UserGrp(group);
    }
    // The old form must be closed and settled first. Creating the new one loads the user's default
    // template, if he has one.
    void ReopenForm() {
        form_->Close();
        Settle();
        form_ = TOnSorguForm::FormOlustur<TPeopleForm>({.module = 301, .program = 140, .reportId = u"A7F8"_s});
        Settle();
    }
    // The template is stored under the same report key that NamesOfVisibleTemplates asks for. With
    // any other key it would not be listed.
    RaporTaslak Save(const QString& name, TRaporTaslakYetkilendirmeTipi rights = tytBanaOzel,
                     const QStringList& entitled = {}) {
        const auto taslak = std::make_shared<TRaporTaslakBilgi>(rttModulRaporlari);
        taslak->RapForDataRapno = u"3.0_A7F8"_s;
        taslak->RapForDataAciklama = name;
        taslak->YetkilendirmeTipi = rights;
        taslak->YetkiliKullanicilar = entitled;
        Save(taslak);
        return taslak;
    }
    // An empty message means success, and a failed save shows its reason in the test output.
    void Save(const RaporTaslak& taslak) { EXPECT_EQ(engine_.RaporTaslakBilgiKaydet(taslak).MessageString, QString()); }
    // Refills the engine's list for the current user. The list stays filled afterwards, and a test
    // may take templates from it.
    QString NamesOfVisibleTemplates() {
        engine_.FillUserRaporTaslakBilgiListForModulRaporlari(u"3.0_A7F8"_s);
        QStringList names;
        for (const RaporTaslak& taslak : engine_.UserRaporTaslakBilgiList) names += taslak->RapForDataAciklama;
        return names.join(u' ');
    }
    QStringList Stored(const QString& select) { return company_.Database.Rows(select); }

    TRaporTaslakEngine engine_;
};

TEST_F(Templates, EachUserSeesOnlyTemplatesMeantForHim) {
    SwitchUser(2);
    Save(u"özel"_s);
    Save(u"herkes"_s, tytTumKullanicilar);
    Save(u"grup"_s, tytGrupBazinda, {u"-3"_s});
    const RaporTaslak listed = Save(u"kişi"_s, tytKullaniciBazinda, {u"3"_s, u"5"_s, u"6"_s});
    // User 1 sees everything as administrator and user 2 as owner. Groups are entitled by negative
    // numbers: group 3 opens neither the template for group -3 nor the one for user 3.
    const std::tuple<int, int, QString> cases[] = {{1, 0, u"özel herkes grup kişi"_s},
                                                   {2, 0, u"özel herkes grup kişi"_s},
                                                   {4, 3, u"herkes"_s},
                                                   {4, -3, u"herkes grup"_s},
                                                   {3, -2, u"herkes kişi"_s}};
    for (const auto& [user, group, seen] : cases) {
        SwitchUser(user, group);
        EXPECT_EQ(NamesOfVisibleTemplates(), seen) << user;
    }
    // User 3 makes a template his default that users 3, 5 and 6 may use. None of them may lose his right by that.
    const RaporTaslak his = engine_.UserRaporTaslakBilgiList.back();
    // The last case has left user 3 logged in and the list filled for him, so the last entry is
    // the template "kişi".
    his->VarsayilanTaslak = true;
    Save(his);
    // Positive numbers are users. The condition leaves out the entry for group -3.
    EXPECT_THAT(Stored(u"SELECT YETKILI FROM RAPORTASLAKYETKILILER WHERE YETKILI > 0 ORDER BY 1"_s),
                ElementsAre(u"3"_s, u"5"_s, u"6"_s));
    // The right to use a template does not include the right to delete it.
    EXPECT_FALSE(engine_.RaporTaslakBilgiSil(his).IsOk());

    listed->YetkilendirmeTipi = tytBanaOzel;
    Save(listed);
    EXPECT_EQ(NamesOfVisibleTemplates(), u"herkes"_s);
    // User 3 still has it as his default, but it has become private to user 2. Running it by
    // number is refused, and the reopened form starts without a template, shown by -1.
    EXPECT_THROW(form_->TaslakIDForRaporCalistir(listed->RapForDataSirano), EZelvarWarning);
    ReopenForm();
    EXPECT_EQ(form_->ReportIncKeyNo, -1);
}

TEST_F(Templates, NewDefaultTemplateReplacesOldOne) {
    const RaporTaslak first = Save(u"bir"_s), second = Save(u"iki"_s);
    // The second template is saved twice on purpose. That must neither add another default row nor
    // use up a further program number: it keeps 7001.
    for (const RaporTaslak& taslak : {first, second, second}) {
        taslak->VarsayilanTaslak = taslak->ModulRaporunaEkle = true;
        Save(taslak);
    }
    // The object in memory must lose its mark too. Otherwise saving it again later would make it
    // the default once more.
    EXPECT_FALSE(first->VarsayilanTaslak);
    EXPECT_THAT(Stored(u"SELECT RAPORTASLAKBILGI_ID FROM RAPORTASLAKVARSAYILAN"_s),
                ElementsAre(QString::number(second->Inckeyno)));
    EXPECT_THAT(Stored(u"SELECT RAPORUNA_EKLENEN_PROGNO FROM RAPORTASLAK ORDER BY 1"_s),
                ElementsAre(u"7000"_s, u"7001"_s));
    EXPECT_TRUE(engine_.TumRaporTaslakBilgileriniSil().IsOk());
    EXPECT_EQ(NamesOfVisibleTemplates(), QString());
}

TEST_F(Templates, FailedSaveStoresNothing) {
    const auto taslak = std::make_shared<TRaporTaslakBilgi>(rttModulRaporlari);
    taslak->YetkilendirmeTipi = tytKullaniciBazinda;
    // The first entry is a valid user and the second is not a number, so the save fails on the
    // list of rights.
    taslak->YetkiliKullanicilar = {u"3"_s, u"sayı değil"_s};
    EXPECT_FALSE(engine_.RaporTaslakBilgiKaydet(taslak).IsOk());
    // Both numbers must be 0 again, as in a new template. Otherwise the object would point to rows
    // that do not exist.
    EXPECT_EQ(taslak->Inckeyno + taslak->RapForDataSirano, 0);
    for (const QString& table : {u"RAPORTASLAK"_s, u"RAPORTASLAKYETKILILER"_s, RapForDataTable()})
        EXPECT_FALSE(HasRow(u"SELECT * FROM "_s + table));
}

TEST_F(Templates, BlobStoresPrefixBeforeData) {
    const QString row = Sql(u"SIRANO=%1", Save(u"bir"_s)->RapForDataSirano);
    TXQuery login(nullptr);
    // The lengths are given because the data begins with a zero byte, at which a plain C string
    // would end. In UTF-8 ö takes two bytes, so the prefix has 1 + 2 + 1 = 4 bytes and the stored
    // value 4 + 4 = 8.
    QByteArray prefix("\0ön", 4), data("veri"), read("eski");
    RapForDataBlob(row, u"ONSORGU"_s, login, false, &prefix, true, data);
    // Writing empties both arrays, so a caller that still needs the data must keep a copy.
    EXPECT_TRUE(prefix.isEmpty() && data.isEmpty());
    // No row has number 0, and then the variable keeps what it held before.
    RapForDataBlob(u"SIRANO=0"_s, u"ONSORGU"_s, login, true, nullptr, false, read);
    EXPECT_EQ(read, "eski");
    RapForDataBlob(row, u"ONSORGU"_s, login, true, nullptr, false, read);
    EXPECT_EQ(read, QByteArray("\0önveri", 8));
    EXPECT_EQ(ReadText(u"SELECT YTL4 FROM "_s + RapForDataTable()), u"E"_s);
    EXPECT_THROW(form_->TaslakIDForRaporCalistir(1), EZelvarWarning);
}

TEST_F(Templates, TemplateRestoresSortingAndUpdatesEndOfDateRange) {
    Restrict(*form_, {::Name, IsLike, {u"O'%"_s}});
    Restrict(*form_, {Entry, IsBetween, {u"01.01.2020"_s, u"31.03.2025"_s}});
    SortBy(*form_, {{Group, true, true}});
    form_->KumDokCB->SetChecked(true);
    form_->PdfPassWordEdit->SetText(u"gizli"_s);
    form_->imgShowPassClick(nullptr);
    user_.Form([&](TForm& shown) {
        auto& information = dynamic_cast<TRaporTaslakBilgiGirisiForm&>(shown);
        information.Aciklama->SetText(u"Geçen ay"_s);
        information.Varsayilan->SetChecked(true);
        // The inner answer is registered while the outer dialog is open, just before the click
        // that opens the date dialog.
        user_.Form([](TForm& datesForm) {
            auto& dates = dynamic_cast<TfrmZelvarRaporDinamikTarih&>(datesForm);
            // Only the range has dates to offer: its start and its end.
            ASSERT_EQ(dates.Tarihler->Count(), 2);
            dates.Tarihler->SetFocus();
            // The first key moves to the end of the range and the others enter its rule. They
            // follow the focus order of the dialog, so a new field or another tab order changes
            // what they set.
            for (const char* key : {"Down", "Tab", "Down", "Down", "Down", "Tab", "Down", "Down", "Tab", "1"})
                Press(key);
            KeepPicture(dates, "dynamic_dates");
            ClickOn(*dates.kaydet);
        });
        ClickOn(*information.DinamikTarih);
        KeepPicture(information, "template_information");
        ClickOn(*information.Kaydet);
    });
    ClickOn(*form_->btnSakla);
    // The password was typed in and even made visible, but the stored settings must not contain it
    // as readable text.
    EXPECT_FALSE(
        TRaporTaslakEngine::FindRaporTaslakBilgi(form_->ReportIncKeyNo)->RapForDataOnSorgu().contains("gizli"));

    // The clock must be set before the form is reopened, because the rule is calculated when the
    // default template is loaded.
    const FrozenClock clock(EncodeDate(2025, 7, 9));
    ReopenForm();
    EXPECT_THAT(form_->KisitLB->Items()->ToList(), ElementsAre(::Name, Entry));
    EXPECT_EQ(form_->GetSelectInfoDetail(0), u"'O''%'"_s);
    // The start has no rule and keeps its date. The end was saved as 31.03.2025 and becomes
    // 30.06.2025, the last day before July.
    EXPECT_EQ(form_->GetSelectInfoDetail(1),
              Sql(u"%1 And %2", SqlDate(EncodeDate(2020, 1, 1)), SqlDate(EncodeDate(2025, 6, 30))));
    EXPECT_THAT(form_->OrderLB->Items()->ToList(), ElementsAre(Group));
    EXPECT_TRUE(form_->GetOrderSum(0) && !form_->GetBreakOrderInfo(0) && form_->KumDokCB->Checked());
}

TEST_F(Templates, SavingUnderSameNameReplacesTemplate) {
    const int number = SaveTemplate(*form_, user_, u"Liste"_s);
    Restrict(*form_, {Days, IsLess, {u"10"_s}});
    user_.Box(mrYes);
    // Names are compared without regard to case. After the question is answered with yes, the old
    // template keeps its number and takes the new spelling and content.
    EXPECT_EQ(SaveTemplate(*form_, user_, u"liste"_s), number);
    EXPECT_EQ(NamesOfVisibleTemplates(), u"liste"_s);

    ReopenForm();
    TZelFormLink link;
    // The link carries only the template's number. The restriction on Days was added before the
    // second save, so finding it shows that the new content was loaded.
    link.AddControl(u"XHizliErisimTaslakID"_s, QString::number(number));
    form_->FillFromLink(link.ToJson());
    EXPECT_THAT(form_->KisitLB->Items()->ToList(), ElementsAre(Days));

    user_.Box(mrYes).Form([](TForm& list) {
        KeepPicture(list, "template_list");
        ClickOn(*dynamic_cast<TTaslakSecimForm&>(list).Sil);
    });
    ClickOn(*form_->btnOku);
    EXPECT_EQ(NamesOfVisibleTemplates(), QString());
}

TEST_F(Templates, OnlyOwnerCanChangeRightsToTemplate) {
    SwitchUser(2);
    // The number is set directly, so the information dialog works on this template without it
    // being loaded into the form first.
    form_->ReportIncKeyNo = Save(u"bir"_s, tytKullaniciBazinda, {u"3"_s})->RapForDataSirano;
    // Opens the information dialog, lets the test change it, saves, and returns the template as it
    // is found afterwards. The button is clicked here, so the work must not close the dialog
    // itself.
    const auto inInformation = [&](const std::function<void(TRaporTaslakBilgiGirisiForm&)>& work) {
        user_.Box(mrOk).Form([&](TForm& shown) {
            auto& information = dynamic_cast<TRaporTaslakBilgiGirisiForm&>(shown);
            work(information);
            ClickOn(*information.Kaydet);
        });
        form_->HelpBtn1Click(nullptr);
        return TRaporTaslakEngine::FindRaporTaslakBilgi(form_->ReportIncKeyNo);
    };
    SwitchUser(3);
    // A user who may only use the template can still file it under a group, but its name and
    // rights are locked.
    const RaporTaslak grouped = inInformation([](TRaporTaslakBilgiGirisiForm& form) {
        EXPECT_FALSE(form.Aciklama->Enabled() || form.Yetkilendirme->Enabled() || form.YetkiDuzenleme->Enabled());
        form.Grup->SetText(u"Aylık"_s);
    });
    // Saving by user 3 must not make him the owner.
    EXPECT_EQ(std::tie(grouped->GrupAciklama, grouped->KullaniciNo), std::tuple(u"Aylık"_s, 2));
    EXPECT_THAT(grouped->YetkiliKullanicilar, ElementsAre(u"3"_s));
    SwitchUser(2);
    // The item index is the enum value, so the entries of the box must stay in the order of the
    // enum. Changing to group rights drops the list of users, since user 3 would mean nothing
    // there.
    EXPECT_THAT(
        inInformation([](auto& form) { form.Yetkilendirme->SetItemIndex(tytGrupBazinda); })->YetkiliKullanicilar,
        IsEmpty());
}

}  // namespace
