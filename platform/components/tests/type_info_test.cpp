/*
 * Tests access to published properties by name. TypeInfo describes the properties of a class from
 * its meta-object, and PropertyValue and SetPropertyValue use that to read and convert values,
 * also along a path such as Font.Size. The sample class has a property for each kind that the
 * tests expect, including one of an unsupported type. Further tests cover refused values, object
 * references and firing events by name.
 */
#include "platform/components/type_info.h"

#include <gtest/gtest.h>

#include "platform/components/component.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/string_list.h"
#include "tests/support/printers.h"

namespace Published {
// The namespace gets a meta-object of its own, so an enumeration outside any class can be
// published. Its type name then includes the namespace.
Q_NAMESPACE
enum TAlignment { taLeftJustify, taRightJustify, taCenter };
Q_ENUM_NS(TAlignment)
}  // namespace Published

using TKeyPressEvent = Event<TObject*, QChar&>;

class TSampleFont : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(int Size MEMBER Size)

public:
    int Size = 8;
};

class TSample : public TComponent {
    Q_OBJECT
    Q_PROPERTY(QString Text READ Text WRITE SetText)
    Q_PROPERTY(qint16 Width MEMBER Width)
    Q_PROPERTY(QChar Kayit MEMBER Kayit)
    Q_PROPERTY(bool Enabled MEMBER Enabled)
    Q_PROPERTY(TAlign Align MEMBER Align)
    Q_PROPERTY(Published::TAlignment Alignment MEMBER Alignment)
    Q_PROPERTY(TOptions Options READ Options WRITE SetOptions)
    Q_PROPERTY(double Tutar MEMBER Tutar)
    Q_PROPERTY(TDateTime Tarih MEMBER Tarih)
    Q_PROPERTY(Variant Deger MEMBER Deger)
    Q_PROPERTY(TSampleFont* Font READ Font)
    Q_PROPERTY(TComponent* FocusControl MEMBER FocusControl)
    Q_PROPERTY(TNotifyEvent OnClick MEMBER OnClick)
    Q_PROPERTY(TKeyPressEvent OnKeyPress MEMBER OnKeyPress)
    Q_PROPERTY(QByteArray Raw MEMBER Raw)

public:
    // The values 2 to 4 are left free, so a test can write a number that lies within the limits
    // but names no element.
    enum class TAlign { alNone, alTop, alClient = 5 };
    Q_ENUM(TAlign)
    enum Option { goEditing = 1, goTabs = 2, goRowSelect = 8 };
    Q_DECLARE_FLAGS(TOptions, Option)
    Q_FLAG(TOptions)

    using TComponent::TComponent;

    QString Text() const { return text_; }
    void SetText(const QString& text) { text_ = text; }
    TOptions Options() const { return options_; }
    void SetOptions(TOptions options) { options_ = options; }
    // There is no WRITE function, so the font cannot be replaced, but its own properties can be
    // set through this pointer.
    TSampleFont* Font() const { return &font_; }

    qint16 Width = 100;
    QChar Kayit = u'H';
    bool Enabled = true;
    TAlign Align = TAlign::alNone;
    Published::TAlignment Alignment = Published::taLeftJustify;
    double Tutar = 0;
    TDateTime Tarih = 0;
    Variant Deger;
    TComponent* FocusControl = nullptr;
    TNotifyEvent OnClick;
    TKeyPressEvent OnKeyPress;
    QByteArray Raw;

private:
    QString text_;
    TOptions options_;
    mutable TSampleFont font_;
};

class TDerivedSample : public TSample {
    Q_OBJECT
    Q_PROPERTY(QString Title MEMBER Title)

public:
    QString Title;
};

namespace {

// Only an exception of type E is turned into its message. Another type passes through and fails
// the test, and a call that raises nothing gives a text that matches no expected message.
template <class E>
QString MessageOf(const std::function<void()>& call) {
    try {
        call();
    } catch (const E& error) {
        return error.Message();
    }
    return u"nothing was raised"_s;
}

}  // namespace

// Names are found in any case, as "NAME" and "tag" show. The expected types are the names in the
// meta-object, so a qint16 appears as "short", while a set keeps its alias TOptions.
TEST(TypeInfo, FindsKindAndDeclaredTypeOfEachProperty) {
    const TypeInfo& info = TypeInfo::Of(&TDerivedSample::staticMetaObject);
    const struct {
        const char* name;
        PropertyKind kind;
        const char* type;
    } cases[] = {
        {"NAME", PropertyKind::Text, "QString"},
        {"tag", PropertyKind::Int64, "qlonglong"},
        {"Width", PropertyKind::Integer, "short"},
        {"Kayit", PropertyKind::Character, "QChar"},
        {"Enabled", PropertyKind::Boolean, "bool"},
        {"Align", PropertyKind::Enumeration, "TAlign"},
        {"Alignment", PropertyKind::Enumeration, "Published::TAlignment"},
        {"Options", PropertyKind::Set, "TOptions"},
        {"Tutar", PropertyKind::Float, "double"},
        {"Tarih", PropertyKind::Date, "TDateTime"},
        {"Deger", PropertyKind::Variant, "Variant"},
        {"Font", PropertyKind::Class, "TSampleFont"},
        {"OnClick", PropertyKind::Event, "TNotifyEvent"},
        {"OnKeyPress", PropertyKind::Event, "TKeyPressEvent"},
        {"Raw", PropertyKind::Other, "QByteArray"},
    };
    for (const auto& expected : cases) {
        const PropertyInfo* property = info.Find(QString::fromLatin1(expected.name));
        // The assertion ends the test here, since the next lines would use a null pointer.
        ASSERT_TRUE(property) << expected.name;
        EXPECT_EQ(property->Kind(), expected.kind) << expected.name;
        EXPECT_EQ(property->TypeName().toStdString(), expected.type) << expected.name;
    }
    // Inherited properties come first, so the list begins with Name from the component class and
    // ends with Title from the derived class.
    EXPECT_EQ(info.Properties().front().Name(), u"Name");
    EXPECT_EQ(info.Properties().back().Name(), u"Title");
    // The objectName that each QObject has is left out of the published properties.
    EXPECT_FALSE(info.Find(u"objectName"));
    // The dotless ı is a different letter from i, so ignoring case must not make this match Title.
    EXPECT_FALSE(info.Find(u"Tıtle"));
}

TEST(TypeInfo, ReadsAndWritesValuesByName) {
    TSample sample;
    // Each row gives the value written and the value read back after conversion. A number becomes
    // a text, a text becomes a number or an element, and the names goTabs and goRowSelect give 2 +
    // 8 = 10. Null turns into an empty text for Text but stays null for the Variant property. The
    // Tag of 1 << 40 needs more than 32 bits.
    const struct {
        const char* name;
        Variant written;
        Variant read;
    } cases[] = {
        {"TEXT", 12, u"12"_s},
        {"Text", Variant::Null(), QString()},
        {"Width", u"-5"_s, -5},
        {"Kayit", int('E'), int('E')},
        {"Enabled", false, false},
        {"Enabled", 1, true},
        {"Enabled", u"false"_s, false},
        {"Align", u"ALCLIENT"_s, 5},
        {"Align", 1, 1},
        {"Align", false, 0},
        {"Alignment", u"taCenter"_s, 2},
        {"Options", 9, 9},
        {"Options", u"[goTabs, goRowSelect]"_s, 10},
        {"Options", u""_s, 0},
        {"Tutar", u"1234,5"_s, 1234.5},
        {"Tarih", 45000, Variant::Date(45000)},
        {"Deger", Variant::Null(), Variant::Null()},
        {"Tag", qint64(1) << 40, qint64(1) << 40},
        {"Font.Size", 11, 11},
    };
    // One object serves all rows, so a later row for the same property overwrites the value of an
    // earlier one.
    for (const auto& expected : cases) {
        const QString name = QString::fromLatin1(expected.name);
        SetPropertyValue(&sample, name, expected.written);
        EXPECT_EQ(PropertyValue(&sample, name), expected.read) << expected.name;
    }
    // An event has no value to show, so reading it gives the name of its type.
    EXPECT_EQ(PropertyValue(&sample, u"OnClick").ToText(), u"TNotifyEvent");
    // The number 9 is 1 + 8, so it stands for goEditing and goRowSelect.
    EXPECT_EQ(TypeInfo::Of(&sample).Get(u"Options").MemberNames(9), (QStringList{u"goEditing"_s, u"goRowSelect"_s}));
    EXPECT_EQ(TypeInfo::Of(&sample).Get(u"Align").ValueName(5), u"alClient");
}

TEST(TypeInfo, InvalidValueRaisesErrorAndKeepsOldValue) {
    TSample sample;
    // The result is a function that writes only when it is called, so MessageOf can catch the
    // error. It holds copies of the name and the value.
    const auto write = [&](QString name, Variant value) {
        return [&sample, name, value] { SetPropertyValue(&sample, name, value); };
    };
    EXPECT_EQ(MessageOf<EPropertyError>([&] { PropertyValue(&sample, u"Titel"); }), u"Property Titel does not exist");
    // The message gives the whole path and not only the part that was not found.
    EXPECT_EQ(MessageOf<EPropertyError>(write(u"Font.Colour"_s, 1)), u"Property Font.Colour does not exist");
    EXPECT_EQ(MessageOf<EPropertyError>(write(u"Font"_s, 1)), u"Invalid property type: TSampleFont");
    EXPECT_EQ(MessageOf<EPropertyError>(write(u"OnClick"_s, u"x"_s)), u"Invalid property type: TNotifyEvent");
    EXPECT_EQ(MessageOf<EPropertyError>([&] { PropertyValue(&sample, u"Raw"); }), u"Invalid property type: QByteArray");
    EXPECT_EQ(MessageOf<EPropertyError>(write(u"Align"_s, u"alBottom"_s)), u"Invalid property element: alBottom");
    EXPECT_EQ(MessageOf<EPropertyError>(write(u"Options"_s, u"goTabs,goX"_s)), u"Invalid property element: goX");
    // The number 2 lies between alTop and alClient but belongs to no element, so checking only the
    // lowest and highest value would not be enough.
    EXPECT_EQ(MessageOf<ERangeError>(write(u"Align"_s, 2)), u"Range check error");
    // As a number, a bool takes 1, as the test above shows, but not 2.
    EXPECT_EQ(MessageOf<ERangeError>(write(u"Enabled"_s, 2)), u"Range check error");
    // The largest qint16 is 32767, so 40000 must be refused and not cut down to a wrong number.
    EXPECT_EQ(MessageOf<ERangeError>(write(u"Width"_s, 40000)), u"Range check error");
    EXPECT_THROW(write(u"Width"_s, u"abc"_s)(), EVariantError);
    // Width and Align still have their first values after several failed writes, so a value is
    // checked before it is stored.
    EXPECT_EQ(sample.Width, 100);
    EXPECT_EQ(sample.Align, TSample::TAlign::alNone);
}

TEST(TypeInfo, ObjectOfAnotherClassIsRefused) {
    TSample sample;
    const PropertyInfo& focus = TypeInfo::Of(&sample).Get(u"FocusControl");
    // The sample is itself a TComponent, so it fits the declared type of the property.
    focus.SetObject(&sample, &sample);
    EXPECT_EQ(focus.Object(&sample), &sample);
    TStringList lines;
    // The class is checked when the reference is set, and the message names both the expected
    // class and the given one.
    EXPECT_EQ(MessageOf<EPropertyError>([&] { focus.SetObject(&sample, &lines); }),
              u"Property FocusControl takes a TComponent, not a TStringList");
    // Null is accepted for any declared class and clears the reference.
    focus.SetObject(&sample, nullptr);
    EXPECT_EQ(sample.FocusControl, nullptr);
}

TEST(TypeInfo, FireEventCallsHandler) {
    TSample sample;
    QStringList log;
    // Without a handler there is nothing to call, and the result is false instead of an error.
    EXPECT_FALSE(FireEvent(&sample, u"OnClick"));
    sample.OnClick = [&](TObject* sender) { log.append(sender == &sample ? u"sample"_s : u"?"_s); };
    // The name is found in any case, and the object that has the event is passed as the sender.
    EXPECT_TRUE(FireEvent(&sample, u"OnCliCk"));
    EXPECT_EQ(log.join(u' '), u"sample");

    // FireEvent has only a sender to pass on, so an event with a further parameter is refused even
    // though a handler is set.
    sample.OnKeyPress = [](TObject*, QChar&) {};
    EXPECT_EQ(MessageOf<EPropertyError>([&] { FireEvent(&sample, u"OnKeyPress"); }),
              u"Invalid property type: TKeyPressEvent");
    EXPECT_EQ(MessageOf<EPropertyError>([&] { FireEvent(&sample, u"Text"); }), u"Invalid property type: QString");
}

#include "type_info_test.moc"
