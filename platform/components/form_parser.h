#pragma once

#include <vector>

#include "platform/runtime/exceptions.h"

// Says where: "module/entry/puan_bil_form.form:12: a value is missing".
EXCEPTION_CLASS(EFormError, Exception);

struct FormProperty;

struct FormValue {
    enum class Kind {
        Text,         // 'Sicil No', 'a'#13#10'b'
        WholeNumber,  // 12, -1, $FF
        Float,        // 0.5, 1E6
        Name,         // True, alClient, Qu_SicilAy, MirMainForm.ZorpMenu, SicNoExit
        Set,          // [akLeft, akTop]
        List,         // ('E' 'H')
        Items,        // <item Title = 'Adı' end>
    };
    Kind kind = Kind::Text;
    QString text;  // of a text or a name; the members of a set with commas between
    qint64 wholeNumber = 0;
    double number = 0;  // of a whole number, too
    std::vector<FormValue> list;
    std::vector<std::vector<FormProperty>> items;  // the properties of each
};

struct FormProperty {
    QString name;  // may be dotted: Font.Size
    FormValue value;
    int line = 0;
};

struct FormObject {
    enum class Kind {
        New,        // object
        Inherited,  // inherited: there already, from the resource of an ancestor
        Frame,      // inline: as object, and what is below it belongs to it; it may be there already
    };
    Kind kind = Kind::New;
    QString name;  // may be empty
    QString className;
    int line = 0;
    std::vector<FormProperty> properties;
    std::vector<FormObject> children;
};

// Reads the notation in which forms, data modules and menus are kept:
//
//   object SicNo: TDBNEdit
//     DataField = 'SICILNO'    // a comment
//     OnExit = SicNoExit
//   end
//
// Raises EFormError; `file` is what it calls the text.
FormObject ParseForm(QStringView text, const QString& file);
