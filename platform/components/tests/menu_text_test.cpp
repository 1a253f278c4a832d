/*
 * Reads a program menu from text and expects the writer to give back exactly the same text. Then
 * it changes the menu in memory and checks that the changes survive another round of writing and
 * reading.
 */
#include <gtest/gtest.h>

#include "platform/components/form_reader.h"
#include "platform/components/form_writer.h"
#include "platform/controls/menu.h"
#include "tests/support/printers.h"

// The program menu as a module publishes it to the desktop.
TEST(MenuText, WrittenMenuReadsBackEqual) {
    // The raw literal has plain line feeds, but the writer ends its lines with a carriage return
    // and a line feed, so the expected text is converted.
    const QString text =
        uR"(object ZorpMenu: TMainMenu
  object Kayit_Mi: TMenuItem
    Tag = -225
    Caption = '&Kayıt'
    OnClick = Kayit_MiClick
    object SirketBilgiGirisi__301__1: TMenuItem
      Tag = 71
      Caption = 'Şirket''in Bilgileri'
      Hint = 'bir'#13#10'iki'
      ImageIndex = 35
      OnClick = SirketBilgiGirisi__301__1Click
    end
    object TMenuItem
      Caption = '-'
    end
  end
  object Raporlar_Mi: TMenuItem
    Caption = '&Raporlar'
    Visible = False
  end
end
)"_s.replace(u"\n"_s, u"\r\n"_s);
    const std::unique_ptr<TComponent> read(FormReader().ReadText(text));
    EXPECT_EQ(WriteComponent(*read), text);

    // In the module the data module owns the menu items, and some items have no owner.
    auto& menu = dynamic_cast<TMainMenu&>(*read);
    // This item has no name and no owner, yet it must be written because it stands in the menu. It
    // is declared after the menu and so is destroyed before it.
    TMenuItem group;
    group.SetCaption(u"Serbest Raporlar"_s);
    menu.Items()->Item(1)->Insert(0, &group);
    menu.Items()->Item(0)->Item(0)->SetEnabled(false);
    const QString changed = WriteComponent(menu);
    const std::unique_ptr<TComponent> again(FormReader().ReadText(changed));
    EXPECT_EQ(WriteComponent(*again), changed);
    TMenuItem* items = dynamic_cast<TMainMenu&>(*again).Items();
    EXPECT_EQ(items->Item(1)->Item(0)->Caption(), u"Serbest Raporlar"_s);
    EXPECT_FALSE(items->Item(0)->Item(0)->Enabled());
}
