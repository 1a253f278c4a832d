/*
 * Tests that a form's bounds and window state come back when it is opened again, and when the
 * saved layout is passed over. Most tests call SaveLayout, which closes a form at known bounds and
 * then overwrites single registry values, and reopen a form to compare. Closing stores the layout
 * again, so a reopening done just to measure also replaces the values under test.
 */
#include "framework/forms/tests/base_form_fixture.h"

#include <QTest>
#include <QWidget>

namespace {

QRect Bounds(const TForm& form) { return QRect(form.Left(), form.Top(), form.Width(), form.Height()); }

class FormLayout : public BaseForm {
protected:
    // Opens a form, moves it to 20, 10 with a size of 300 by 400, and closes it. Then changes the saved layout.
    void SaveLayout(const std::vector<std::pair<QString, QString>>& changes = {}) {
        TTestForm* form = Open();
        form->SetWindowState(TForm::wsNormal);
        form->SetBounds(20, 10, 300, 400);
        Close(form);
        RegistryKey layout = SavedLayout();
        // Written after the close, because closing stores the form's own values and would
        // overwrite these.
        for (const auto& [name, value] : changes) layout.WriteText(name, value);
    }
    static void Close(TForm* form) {
        form->Close();
        Settle();
    }
    QRect BoundsAfterReopening() {
        TTestForm* form = Open();
        const QRect bounds = Bounds(*form);
        Close(form);
        return bounds;
    }
    void UseWebDesktop() { SetProgramParameter(u"INTERNAL_DESKTOP"_s, u"DESKTOP_WEB_STYLE"_s); }

    const QRect left_{20, 10, 300, 400};
};

}  // namespace

TEST_F(FormLayout, IsRestoredAsTheUserLeftIt) {
    SaveLayout();
    QStringList values;
    for (const auto name : {u"Top", u"Left", u"Height", u"Width", u"Ws", u"DbNavMenu", u"ModulVer"})
        values += SavedLayout().ReadText(name);
    // Follows the order of the names above, not that of SetBounds: top 10, left 20, height 400,
    // width 300.
    EXPECT_EQ(values.join(u' '), u"10 20 400 300 0 0 "_s + Open()->ModulVersion());
    EXPECT_EQ(BoundsAfterReopening(), left_);

    SaveLayout({{u"Ws"_s, u"1"_s}});
    EXPECT_EQ(BoundsAfterReopening(), left_) << "nobody wants a window to open minimised";
    SaveLayout({{u"Ws"_s, u"2"_s}, {u"DbNavMenu"_s, u"1"_s}});
    TTestForm* form = Open();
    EXPECT_EQ(form->WindowState(), TForm::wsMaximized);
    EXPECT_TRUE(form->IsNavigatorVisible());
    Close(form);
    EXPECT_EQ(SavedLayout().ReadText(u"Ws"), u"2");
}

TEST_F(FormLayout, OffScreenOrOutdatedLayoutIsNotRestored) {
    const QRect desktop = Screen().DesktopRect();
    // The third place leaves a strip of about 20 pixels on the desktop, and the last still shows
    // the lower 200 of 400 rows. A partly visible form counts as out of reach too.
    const std::pair<QString, int> outOfReach[] = {
        {u"Left"_s, 99999}, {u"Top"_s, 99999}, {u"Left"_s, desktop.right() - 20}, {u"Top"_s, -200}};
    for (const auto& [name, place] : outOfReach) {
        SaveLayout({{name, QString::number(place)}});
        const QRect bounds = BoundsAfterReopening();
        // The form is centred with its saved size. The limit is on the sum of both distances,
        // which leaves room for rounding.
        EXPECT_LT((bounds.center() - desktop.center()).manhattanLength(), 10) << place;
        EXPECT_EQ(bounds.size(), left_.size());
    }
    // With another version even the size is dropped, so this reopening yields the designed size
    // that the later checks use.
    SaveLayout({{u"ModulVer"_s, u"1.0.0.0"_s}, {u"Ws"_s, u"2"_s}});
    const QSize designed = BoundsAfterReopening().size();
    EXPECT_LT(designed.height(), 200) << "another version may have other controls";
    // An unreadable number gives way alone: the width is the designed one, the height still the
    // saved 400.
    SaveLayout({{u"Width"_s, u"geniş"_s}});
    EXPECT_EQ(BoundsAfterReopening().size(), QSize(designed.width(), 400));

    SaveLayout();
    // The key must be down while the form opens. Closing then stores the designed height, which
    // the last check expects to find untouched.
    QTest::keyPress(host_.Widget()->windowHandle(), Qt::Key_Control, Qt::ControlModifier);
    TTestForm* form = Open();
    QTest::keyRelease(host_.Widget()->windowHandle(), Qt::Key_Control);
    EXPECT_EQ(Bounds(*form).size(), designed);
    Close(form);
    EXPECT_EQ(SavedLayout().ReadText(u"Height"), QString::number(designed.height()));

    form = Open([](TBasisZelForm& made) { made.CanDoSaveFormLayout = false; });
    form->SetHeight(333);
    Close(form);
    EXPECT_EQ(SavedLayout().ReadText(u"Height"), QString::number(designed.height()));
}

TEST_F(FormLayout, HostConstraintsLeaveRoomForTheTaskBar) {
    // Height comes before width here: 700 stays, and 600 - 44 = 556 is left.
    host_.Measures = {600, 700, TForm::wsMaximized, 0};
    EXPECT_EQ(Open()->HostConstraints(), QSize(700, 556));
}

TEST_F(FormLayout, FormStaysInsideAWebDesktop) {
    SaveLayout();
    UseWebDesktop();
    host_.Measures = {500, 600, TForm::wsNormal, 30};
    TTestForm* form = Open();
    EXPECT_LT((Bounds(*form).center() - QPoint(300, 250)).manhattanLength(), 4);
    form->SetWidth(5000);
    EXPECT_EQ(form->Width(), 600);
    Close(form);

    host_.SetBounds(40, 0, 600, 500);
    host_.Answers[HostMessage::DesktopForm] = HandleOf(&host_);
    form = Open();
    // Taken before maximising, since the second showMaximized has to return to exactly this
    // geometry.
    const QRect before = form->Widget()->geometry();
    form->Widget()->showMaximized();
    Settle();
    EXPECT_EQ(form->Widget()->geometry(), QRect(44, 30, 600, 500));
    EXPECT_EQ(form->WindowState(), TForm::wsMaximized);
    form->Widget()->showMaximized();
    Settle();
    EXPECT_EQ(form->Widget()->geometry(), before) << "the same button brings it back";
}
