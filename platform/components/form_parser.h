#pragma once

#include <vector>

#include "platform/runtime/exceptions.h"

// An error in a form resource. The message begins with the place: "module/entry/puan_bil_form.form:12: a value is
// missing".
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
    QString text;  // a text or a name; for a set, its members separated by commas
    qint64 wholeNumber = 0;
    double number = 0;  // also set for a whole number
    std::vector<FormValue> list;
    std::vector<std::vector<FormProperty>> items;  // the properties of each item
};

struct FormProperty {
    QString name;  // may be dotted: Font.Size
    FormValue value;
    int line = 0;
};

struct FormObject {
    enum class Kind {
        New,        // `object`: a new component
        Inherited,  // `inherited`: exists already, from the resource of a base class
        Frame,      // `inline`: a frame, which owns the components below it; it may exist already
    };
    Kind kind = Kind::New;
    QString name;  // may be empty
    QString className;
    int line = 0;
    std::vector<FormProperty> properties;
    std::vector<FormObject> children;
};

// Parses the notation in which forms, data modules and menus are stored:
//   object SicNo: TDBNEdit
//     DataField = 'SICILNO'    // a comment
//     OnExit = SicNoExit
//   end
// Raises EFormError, whose message calls the text `file`.
FormObject ParseForm(QStringView text, const QString& file);
