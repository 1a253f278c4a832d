/*
 * Reads components from form text, writes them back and compares the results, with a small
 * published item class that has properties of many kinds. FormReader creates the objects by class
 * name, sets their properties, connects references between them and lets Loaded run at the end.
 * The tests check the values read, the text written, the error messages with their line numbers,
 * and the two hooks that replace classes or skip faulty parts. The last test uses a collection
 * directly, without text.
 */
#include <gtest/gtest.h>

#include "platform/components/collection.h"
#include "platform/components/form_reader.h"
#include "platform/components/form_writer.h"
#include "platform/runtime/string_list.h"
#include "tests/support/printers.h"

// These classes make a small menu: nested items with lines, columns, an enumeration and a set.
class TTextColumn : public TCollectionItem {
    Q_OBJECT
    Q_PROPERTY(QString Title MEMBER Title)
    Q_PROPERTY(int Width MEMBER Width)

public:
    QString Title;
    int Width = 64;

protected:
    // The title comes from the index at the time of adding, so the second item starts as
    // "Column1". A Title in the form text replaces it later.
    void AfterAdded() override { Title = u"Column"_s + QString::number(Index()); }
};

// Moc does not support class templates, so this concrete class gives the collection a meta-object
// of its own.
class TTextColumns : public TCollectionOf<TTextColumn> {
    Q_OBJECT
};

using TShade = int;

class TTextItem : public TComponent {
    Q_OBJECT
    Q_PROPERTY(QString Caption MEMBER Caption)
    Q_PROPERTY(TKind Kind MEMBER Kind)
    Q_PROPERTY(TMarks Marks READ Marks WRITE SetMarks)
    Q_PROPERTY(double Factor MEMBER Factor)
    Q_PROPERTY(bool Visible MEMBER Visible)
    Q_PROPERTY(QChar Sign MEMBER Sign)
    Q_PROPERTY(TShade Shade MEMBER Shade)
    Q_PROPERTY(TStringList* Lines READ Lines)
    Q_PROPERTY(TTextColumns* Columns READ Columns)
    Q_PROPERTY(TTextItem* Next MEMBER Next)
    Q_PROPERTY(TNotifyEvent OnClick MEMBER OnClick)

public:
    // Q_ENUM puts the names into the meta-object, which is how the text can say kdProgram.
    enum class TKind { kdPlain, kdProgram };
    Q_ENUM(TKind)
    enum TMark { mkBold = 1, mkRed = 4 };
    Q_DECLARE_FLAGS(TMarks, TMark)
    Q_FLAG(TMarks)

    using TComponent::TComponent;

    QString Caption;
    TKind Kind = TKind::kdPlain;
    TMarks Marks() const { return marks_; }
    void SetMarks(TMarks marks) { marks_ = marks; }
    double Factor = 1;
    bool Visible = true;
    QChar Sign = u'H';
    TShade Shade = 0;
    // The property has no WRITE function, so a reader can only fill the existing list through this
    // pointer. The field is mutable because the getter is const.
    TStringList* Lines() const { return &lines_; }
    TTextColumns* Columns() const { return &columns_; }
    TTextItem* Next = nullptr;
    TNotifyEvent OnClick;

    // The parent is stored apart from the owner. FindComponent on the root finds nested items by
    // their owner, while this tells which item holds them.
    TComponent* ParentComponent() const override { return parent; }
    void SetParentComponent(TComponent* holder) override { parent = holder; }
    // Widths is no Q_PROPERTY. It passes through this pair of functions as a list of Variants, so
    // one list can mix numbers and texts, as in (64 -1 'geniş').
    std::vector<ListProperty> ListProperties() const override { return {{u"Widths"_s, widths}}; }
    bool SetListProperty(QStringView name, const std::vector<Variant>& values) override {
        // False tells the caller that the name is unknown here, and the stored widths stay as they
        // were.
        if (!SameName(name, u"Widths")) return false;
        widths = values;
        return true;
    }
    TComponent* parent = nullptr;
    std::vector<Variant> widths;

protected:
    // Each call adds one "!" to the caption, so a test can see that Loaded ran once for a reading
    // and only after Caption was set.
    void Loaded() override {
        TComponent::Loaded();
        Caption += u'!';
    }

private:
    TMarks marks_;
    mutable TStringList lines_;
    mutable TTextColumns columns_;
};

namespace {

// These objects register the classes before the tests run. TTextColumn is registered too, so using
// it as an object fails for being no component and not for being unknown.
const ClassRegistration<TTextItem> registration;
const ClassRegistration<TTextColumn> otherRegistration;

// The result is null if the component has another class, so callers can check it with ASSERT_TRUE.
TTextItem* ItemOf(TComponent* root, QStringView name) { return dynamic_cast<TTextItem*>(root->FindComponent(name)); }

// The text covers the less obvious spellings: a doubled quote inside a text, characters given by
// number, a text continued with +, a hexadecimal number, a property name in lower case, an object
// without a name and a reference to an object that comes later.
constexpr QStringView Menu =
    uR"(
object ZorpMenu: TTextItem               // the published menu
  Caption = 'Ana menü'
  Next = Son
  Widths = (64 -1 'geniş')
  object Kayit_Mi: TTextItem
    Caption = '&Kayıt ''ve'' '#13#10'işlemler'
      + ' hepsi'
    Kind = kdProgram
    Marks = [mkBold, mkRed]
    factor = -1.5E3
    Visible = False
    Sign = 'E'
    Shade = $FF
    Lines.Strings = ('bir' 'iki''')
    Columns = <
      item
        Title = 'Adı'
      end
      item
        Width = 12
      end>
    OnClick = Kayit_MiClick
    object TTextItem
      Caption = '-'
    end
  end
  object Son: TTextItem
    Tag = -5
    Next = ZorpMenu.Kayit_Mi
  end
end
)";

}  // namespace

TEST(FormText, ReadsAllKindsOfValues) {
    FormReader reader;
    const std::unique_ptr<TComponent> menu(reader.ReadText(Menu));
    TTextItem* item = ItemOf(menu.get(), u"Kayit_Mi");
    ASSERT_TRUE(item);
    // The doubled quotes become single ones, #13#10 becomes a line break, the part after + is
    // joined on, and the final "!" comes from Loaded.
    EXPECT_EQ(item->Caption, u"&Kayıt 've' \r\nişlemler hepsi!"_s);
    EXPECT_EQ(item->Kind, TTextItem::TKind::kdProgram);
    // mkBold is 1 and mkRed is 4, so the set [mkBold, mkRed] is 5.
    EXPECT_EQ(int(item->Marks()), 5);
    EXPECT_EQ(item->Factor, -1500);
    EXPECT_FALSE(item->Visible);
    EXPECT_EQ(item->Sign, u'E');
    EXPECT_EQ(item->Shade, 255);
    EXPECT_EQ(item->Lines()->ToList(), (QStringList{u"bir"_s, u"iki'"_s}));
    ASSERT_EQ(item->Columns()->Count(), 2);
    EXPECT_EQ(item->Columns()->Item(0)->Title, u"Adı"_s);
    // The second item gives no Title in the text, so it keeps the one AfterAdded made from index
    // 1.
    EXPECT_EQ(item->Columns()->Item(1)->Title, u"Column1"_s);
    EXPECT_EQ(item->Columns()->Item(1)->Width, 12);
    // The reader keeps the name of the handler although no function is connected, so the event has
    // a name but still tests as false.
    EXPECT_EQ(item->OnClick.HandlerName(), u"Kayit_MiClick"_s);
    EXPECT_FALSE(item->OnClick);
    EXPECT_EQ(item->ParentComponent(), menu.get());
    TTextItem* last = ItemOf(menu.get(), u"Son");
    // Next = Son stands before the object Son in the text, so references can only be resolved
    // after the objects exist.
    EXPECT_EQ(dynamic_cast<TTextItem*>(menu.get())->Next, last);
    EXPECT_EQ(last->Next, item);
    EXPECT_EQ(last->Tag, -5);
    // The root owns Kayit_Mi, Son and also the unnamed item nested in Kayit_Mi, which makes 3.
    EXPECT_EQ(menu->ComponentCount(), 3);
    EXPECT_FALSE(menu->IsLoading());
}

TEST(FormText, WrittenComponentReadsBackEqual) {
    // TShade is an alias of int, but moc records the type name as it is spelled in Q_PROPERTY, so
    // names can be given to this type alone. The first function turns a name into a number, the
    // second a number into a name or plain digits.
    SetNumberNames(u"TShade"_s,
                   {[](QStringView name) { return name == u"shDark" ? std::optional<qint64>(255) : std::nullopt; },
                    [](qint64 number) { return number == 255 ? u"shDark"_s : QString::number(number); }});
    const auto read = [](const QString& text) { return std::unique_ptr<TComponent>(FormReader().ReadText(text)); };
    const auto menu = read(Menu.toString());
    // A control character cannot simply stand between quotes, so this checks that the writer finds
    // a form the reader understands.
    ItemOf(menu.get(), u"Kayit_Mi")->Columns()->Item(0)->Title = u"TC \x01 No"_s;
    const QString text = WriteComponent(*menu);
    // The caption already has its "!" because the menu was loaded once before it was written.
    EXPECT_TRUE(text.startsWith(u"object ZorpMenu: TTextItem\r\n  Caption = 'Ana menü!'\r\n")) << text.toStdString();
    EXPECT_TRUE(text.contains(u"Shade = shDark")) << text.toStdString();
    // A Tag of zero is left out of the text.
    EXPECT_FALSE(text.contains(u"Tag = 0")) << text.toStdString();
    const auto again = read(text);
    // Loaded adds one more "!" to each caption, which is removed here.
    for (TComponent* component : {again.get(), again->Component(0), again->Component(1), again->Component(2)})
        dynamic_cast<TTextItem*>(component)->Caption.chop(1);
    // Comparing the two texts covers every property that the writer puts out.
    EXPECT_EQ(WriteComponent(*again), text);
}

// The hook returns null for the root, which has no owner, and the reader then creates the
// registered class. For owned items it supplies the derived class.
TEST(FormText, OnCreateComponentMayReplaceClasses) {
    class DerivedItem : public TTextItem {
    public:
        using TTextItem::TTextItem;
    };
    FormReader reader;
    int made = 0;
    reader.OnCreateComponent = [&](const QString& className, TComponent* owner) -> TComponent* {
        // The count is raised only if both earlier conditions hold. The increment comes first, so
        // its value is at least 1 and never turns the condition false.
        return className == u"TTextItem" && owner && ++made ? new DerivedItem(owner) : nullptr;
    };
    const std::unique_ptr<TComponent> menu(reader.ReadText(Menu));
    EXPECT_EQ(made, 3);
    EXPECT_FALSE(dynamic_cast<DerivedItem*>(menu.get()));
    EXPECT_TRUE(dynamic_cast<DerivedItem*>(menu->FindComponent(u"Son")));
}

TEST(FormText, ErrorsNameTheLineAndWhatIsWrong) {
    const struct {
        QStringView text;
        QStringView error;
    } cases[] = {
        {u"object A: TTextItem", u"text:1: a name is missing before the end of the file"},
        {u"object A: TTextItem\nend\nend", u"text:3: nothing may follow the last end"},
        {u"objekt A: TTextItem\nend", u"text:1: \"object\" is missing before \"objekt\""},
        {u"object A: TTextItem\n\n  Caption = 'a\n  end", u"text:3: a text does not end in its line"},
        {u"object A: TTextItem\n  Caption =\nend", u"text:3: a value is missing before \"end\""},
        {u"object A: TTextItem\n  Caption = 1\nend", u"text:2: this is no value for a QString"},
        {u"object A: TTextItem\n  Caption = =\nend", u"text:2: a value is missing before \"=\""},
        {u"object A: TTextItem\n  Tag = 1.2.3\nend", u"text:2: a number is misspelt"},
        {u"object A: TNowhere\nend", u"text:1: Class TNowhere not found"},
        {u"object A: TTextItem\n  object A: TTextColumn\n  end\nend", u"text:2: TTextColumn is no component"},
        {u"object A: TTextItem\n  Titel = 'a'\nend", u"text:2: Property Titel does not exist"},
        {u"object A: TTextItem\n  Lines.Text.X = 1\nend", u"text:2: Invalid property type: QString"},
        {u"object A: TTextItem\n  Visible = 'True'\nend", u"text:2: this is no value for a bool"},
        {u"object A: TTextItem\n  Kind = kdNone\nend", u"text:2: Invalid property element: kdNone"},
        {u"object A: TTextItem\n  Next = B\nend", u"text:2: there is no component named B"},
        {u"object A: TTextItem\n  Columns = <\n    item\n      Colour = 1\n    end>\nend",
         u"text:4: Property Colour does not exist"},
        {u"object A: TTextItem\n  object B: TTextItem\n  end\n  object b: TTextItem\n  end\nend",
         u"text:4: A component named b already exists"},
        {u"object A: TTextItem\n  inherited B: TTextItem\n  end\nend", u"text:2: no ancestor has a component named B"},
    };
    // The message stays empty if nothing is raised, so a text that is wrongly accepted fails the
    // comparison too.
    for (const auto& expected : cases) {
        QString message;
        try {
            const std::unique_ptr<TComponent> component(FormReader().ReadText(expected.text));
        } catch (const EFormError& error) {
            message = error.Message();
        }
        EXPECT_EQ(message, expected.error.toString());
    }
}

TEST(FormText, OnErrorMayLeaveOutInvalidParts) {
    FormReader reader;
    QStringList errors;
    reader.OnError = [&](const QString& message) {
        // The second part between colons is the line number, so "text:3: ..." gives "3".
        errors.append(message.section(u':', 1, 1));
        // True tells the reader to leave out the faulty part and go on.
        return true;
    };
    const std::unique_ptr<TComponent> menu(
        reader.ReadText(uR"(object A: TTextItem
        Titel = 'x'
        object Grup: TNowhere
          object Inner: TTextItem
          end
        end
        object Son: TTextItem
          Next = Inner
          Factor = 2
        end
      end)"));
    EXPECT_EQ(errors.join(u' '), u"3 2 8"_s);
    EXPECT_EQ(ItemOf(menu.get(), u"Son")->Factor, 2);
}

TEST(Collection, KeepsOrderAndReportsChanges) {
    struct Columns : TCollectionOf<TTextColumn> {
        int updates = 0;
        // Counts the change reports, so the test can tell one report for a whole operation from
        // one for each item.
        void Update(TCollectionItem*) override { ++updates; }
    };
    Columns columns, copy;
    for (int i = 0; i < 3; ++i) columns.Add();
    const auto titles = [](const Columns& all) {
        QString text;
        // The last character of "Column0" is the index the item had when it was added, so the text
        // shows which items are left and in what order.
        for (int i = 0; i < all.Count(); ++i) text += all.Item(i)->Title.back();
        return text;
    };
    EXPECT_EQ(titles(columns), u"012"_s);
    EXPECT_EQ(columns.updates, 3);
    // Deleting an item takes it out of its collection. The item after it moves up to index 1 but
    // keeps the title "Column2", hence "02".
    delete columns.Item(1);
    EXPECT_EQ(titles(columns), u"02"_s);
    EXPECT_EQ(columns.Item(1)->Index(), 1);
    EXPECT_THROW(columns.Item(2), EListError);
    EXPECT_THROW(copy.Assign(&columns), EConvertError);  // these items cannot be copied
    // The failed Assign may have reported changes of its own, so the count starts again before
    // Clear, which has to report once.
    copy.updates = 0;
    copy.Clear();
    EXPECT_EQ(copy.updates, 1);
}

#include "form_text_test.moc"
