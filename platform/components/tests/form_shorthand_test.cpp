/*
 * Checks that a form written in a short notation parses to the same objects as the form written
 * out in full. Both texts go through ParseForm, and Describe flattens each tree into a list of
 * strings, so a failed comparison prints readable lines. A second test expects an error for a
 * label on an inherited control.
 */
#include <gtest/gtest.h>

#include <QStringList>

#include "platform/components/form_parser.h"
#include "tests/support/printers.h"

namespace {

// Adds one line for each object, with its properties sorted by name.
void Describe(const FormObject& object, QStringList& lines) {
    QStringList properties;
    for (const FormProperty& property : object.properties) {
        // Only whole numbers are read from wholeNumber. Other kinds are compared by their text
        // alone.
        const bool isNumber = property.value.kind == FormValue::Kind::WholeNumber;
        properties.append(property.name + u'=' +
                          (isNumber ? QString::number(property.value.wholeNumber) : property.value.text));
    }
    // Sorting makes the order of properties irrelevant, while the order of objects still counts.
    properties.sort();
    // Without properties the join leaves a blank at the end, which trimmed() removes, as in
    // "Ay:TPanel" for the long form.
    lines.append((object.name + u':' + object.className + u' ' + properties.join(u' ')).trimmed());
    for (const FormObject& child : object.children) Describe(child, lines);
}

QStringList DescribeForm(QStringView text) {
    QStringList lines;
    Describe(ParseForm(text, u"card.form"_s), lines);
    return lines;
}

}  // namespace

// Letters = 20 from Kimlik reaches adi and kan__2, but kan__1 keeps its own 4. DataSource comes
// from the nearest holder, so gun gets Ay_ds and not Sicil_ds, and net, which has no DataField,
// gets none. The label of kan__1 is named kan_L, without the number.
TEST(FormShorthand, ExpandsToTheLongForm) {
    EXPECT_EQ(DescribeForm(uR"(
        object Card: TForm
          DataSource = Sicil_ds
          object Kimlik: TGroupBox
            Each.Letters = 20
            object adi: TEdit  Label = 'Adı'  Label.Tag = 164  DataField = 'ADI' end
            object kan__1: TEdit  Label = 'Kan'  Beside = True  Letters = 4  DataField = 'KAN' end
            object kan__2: TEdit  DataField = 'KAN'  DataSource = Ay_ds end
          end
          object Ay: TPanel
            DataSource = Ay_ds
            object gun: TEdit  Label = 'Gün'  Label.Name = lblGun  DataField = 'GUN' end
            object net: TEdit  DisplayOnly = True  TabStop = True end
          end
          object not: TMemo  DataField = 'NOT' end
        end)"),
              DescribeForm(uR"(
        object Card: TForm
          object Kimlik: TGroupBox
            object adi_L: TLabel  Tag = 164  Caption = 'Adı' end
            object adi: TEdit  DataSource = Sicil_ds  DataField = 'ADI'  Letters = 20 end
            object kan_L: TLabel  Caption = 'Kan'  Beside = True end
            object kan__1: TEdit  DataSource = Sicil_ds  DataField = 'KAN'  Letters = 4 end
            object kan__2: TEdit  DataSource = Ay_ds  DataField = 'KAN'  Letters = 20 end
          end
          object Ay: TPanel
            object lblGun: TLabel  Caption = 'Gün' end
            object gun: TEdit  DataSource = Ay_ds  DataField = 'GUN' end
            object net: TEdit  ReadOnly = True  TabStop = True  Color = clBtnFace end
          end
          object not: TMemo  DataSource = Sicil_ds  DataField = 'NOT' end
        end)"));
}

// Label works on the new objects above, but after "inherited" it has to raise EFormError.
TEST(FormShorthand, InheritedControlCannotGetALabel) {
    EXPECT_THROW(DescribeForm(u"inherited Card: TCard inherited adi: TEdit Label = 'Ad' end end"), EFormError);
}
