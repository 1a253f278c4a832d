/*
 * Tests how menu items are tied to programs by their names, run by number and enabled by the
 * user's rights. The fixture reads a menu from text and attaches a session whose tree of rights
 * starts empty. Allow adds rights for module 301, and the answers to message boxes are queued in
 * user_ before the call that shows them.
 */
#include "framework/forms/program_menu.h"

#include <gmock/gmock.h>

#include "framework/data/user_rights.h"
#include "framework/forms/menu_rights.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"
#include "platform/components/form_reader.h"
#include "platform/controls/menu.h"
#include "platform/runtime/exceptions.h"
#include "tests/support/printers.h"
#include "tests/support/user.h"

using testing::ElementsAre;

namespace {

// Kayit_Mi is hidden, yet its items can be run. Two items share program 140, Kapali is disabled,
// and Bos1 holds nothing but a separator line.
constexpr QStringView Menu =
    uR"(
object ZorpMenu: TMainMenu
  object Kayit_Mi: TMenuItem
    Visible = False
    object S3RRAPOR7__301__140: TMenuItem
    end
    object YatayBordro1__301__140: TMenuItem
    end
    object Kod1__301__4: TMenuItem
    end
    object Kapali__301__5: TMenuItem
      Enabled = False
    end
  end
  object Islemler_Mi: TMenuItem
    object Devir1: TMenuItem
      object Devir__301__49: TMenuItem
      end
      object Sil__301__50: TMenuItem
      end
    end
    object Bos1: TMenuItem
      object Cizgi1: TMenuItem
        Caption = '-'
      end
    end
  end
  object Modul__301: TMenuItem
  end
end
)";

class ProgramMenu : public testing::Test {
protected:
    ProgramMenu() : menu_(dynamic_cast<TMainMenu*>(FormReader().ReadText(Menu))) {
        AttachHostSession(*MakeDataGlobal(session_.get(), &rights_, 0, nullptr));
    }
    // Puts an empty session in place, because the attached one points to members that are about to
    // be destroyed.
    ~ProgramMenu() override { ActivateDataGlobal(*MakeDataGlobal(nullptr, nullptr, 0, nullptr)); }

    TMenuItem& Item(QStringView name) { return dynamic_cast<TMenuItem&>(*menu_->FindComponent(name)); }
    void Allow(int program, TUserRightRecord right) {
        rights_.FindRecord(MakeRightKey(301, program));
        rights_.AddRecord(MakeRightKey(301, program), right);
    }

    const std::unique_ptr<TBasisClass> session_ = CreateSession(npMirvalen);
    TRightsTree rights_;
    const std::unique_ptr<TMainMenu> menu_;
    Answers user_;
};

}  // namespace

TEST_F(ProgramMenu, ItemNamesGiveModuleAndProgramNumbers) {
    // Of three numbers the first and the last count, and one number alone gives no pair. Digits
    // before the first double underscore are ignored.
    const std::pair<QStringView, ProgramNumbers> names[] = {
        {u"SirketBilgiGirisi__301__1", {301, 1}}, {u"A__1__2__3", {1, 3}}, {u"Foo__301", {}}, {u"Kayit_Mi", {}},
        {u"S3RRAPOR7__301__140", {301, 140}},
    };
    for (const auto& [name, numbers] : names)
        EXPECT_EQ(ParseProgramItemName(name), numbers) << name.toString().toStdString();
    EXPECT_THROW(ParseProgramItemName(u"A__x__2"), EConvertError);
    // This name does give two numbers, as checked above, and still counts as a plain item.
    EXPECT_EQ(GetMenuItemKind(u"S3RRAPOR7__301__140"), PlainItem);
    EXPECT_EQ(GetMenuItemKind(u"Modul__301"), ModuleItem);
    EXPECT_EQ(GetMenuItemKind(u"Kod1__301__4"), ProgramItem);
}

TEST_F(ProgramMenu, RunningAProgramClicksItsFirstUsableItem) {
    int clicks = 0;
    // Counts a click only if the item itself is the sender.
    Item(u"Kod1__301__4").OnClick = [&](TObject* sender) { clicks += sender == &Item(u"Kod1__301__4"); };
    RunProgramMenuItem(*menu_, 301, 4);
    EXPECT_EQ(clicks, 1) << "the menu above it may be hidden";
    // The first of the two items with these numbers is the one found.
    EXPECT_EQ(FindProgramMenuItem(*menu_, 301, 140), &Item(u"S3RRAPOR7__301__140"));

    // One box for each of the next three runs. A disabled item is treated as not found, an
    // exception from the handler ends in a message, and so does an item without a handler.
    user_.Box(mrOk).Box(mrOk).Box(mrOk);
    RunProgramMenuItem(*menu_, 301, 5);
    Item(u"Kod1__301__4").OnClick = [](TObject*) { throw Exception(u"Tablo açılamadı"_s); };
    RunProgramMenuItem(*menu_, 301, 4);
    RunProgramMenuItem(*menu_, 301, 50);
    EXPECT_THAT(user_.Shown, ElementsAre(u".ZorpMenu üzerinde  __301__5 isimli MenuItem Bulunamadı ."_s,
                                         u"Tablo açılamadı"_s, u" OnClick is not implemented "_s));
    // Abort raises the silent exception, so no further answer is queued.
    Item(u"Kod1__301__4").OnClick = [](TObject*) { Abort(); };
    RunProgramMenuItem(*menu_, 301, 4);
}

TEST_F(ProgramMenu, OnlyWhatTheUserMayOpenIsEnabled) {
    Allow(4, {.view = u'E'});
    Allow(49, {.view = u'E'});
    Allow(-1, {.remove = u'E'});
    const auto enabled = [&] {
        // Only the top items are passed in, and the call works down to the items below them.
        for (TMenuItem* item : menu_->Items()->Items()) ApplyMenuItemRights(*item);
        QStringList names;
        // Looks at the item's own state, so the separator is listed although the menus above it
        // are disabled. Program 140 has no right either: its plain item stays enabled, while
        // YatayBordro1 does not.
        for (int i = 0; i < menu_->ComponentCount(); ++i)
            if (Item(menu_->Component(i)->Name()).Enabled()) names += menu_->Component(i)->Name();
        return names;
    };
    // For the menu of operations, the right to view is not enough.
    EXPECT_THAT(enabled(),
                ElementsAre(u"Kayit_Mi"_s, u"S3RRAPOR7__301__140"_s, u"Kod1__301__4"_s, u"Cizgi1"_s, u"Modul__301"_s));
    // The right to insert makes the difference for program 50, and with it both menus above the
    // item are enabled again.
    Allow(50, {.view = u'E', .insert = u'E'});
    EXPECT_THAT(enabled(), testing::IsSupersetOf({u"Islemler_Mi"_s, u"Devir1"_s, u"Sil__301__50"_s}));
}
