#pragma once

#include <QStringList>
#include <functional>

#include "platform/components/component.h"

class TForm;

// With what a program of the menu is opened. Each window takes what it has a use for.
struct ProgramStart {
    TComponent* owner = nullptr;
    int module = -1;
    int program = -1;
    int textModulePosition = -1;   // shows the texts of the module at this place of the suite's order
    bool hasControlRules = false;  // with rules for single controls
    QString caption;
    QString reportId;  // names a report's templates and results
    QString table;     // of a form that serves several tables
    QStringList columnTitles;
    // The company's month, with its part where it is paid in parts.
    int year = 0;
    int month = 0;
    int partOfMonth = 0;
};

// The windows of the programs by the names of their classes. Each enters itself where it is written:
//
//   const ProgramForm<TPuanBilForm> registration;
class ProgramForms {
public:
    // Null when the program has done its work without a window.
    using Maker = std::function<TForm*(const ProgramStart&)>;

    static void Add(const QString& className, Maker maker);
    static void Remove(const QString& className);
    static const Maker* Find(const QString& className);  // null when there is no such window yet
};

// Forms that need more than owner, module and program have a static Open that takes the start.
template <class Form>
struct ProgramForm {
    ProgramForm() {
        ProgramForms::Add(Name(), [](const ProgramStart& start) -> TForm* {
            if constexpr (requires { Form::Open(start); })
                return Form::Open(start);
            else if constexpr (requires { Form::template FormOlustur<Form>(start); })
                return Form::template FormOlustur<Form>(start);
            else if (start.textModulePosition >= 0)
                return Form::template DilCreate<Form>(start.owner, start.textModulePosition, start.program,
                                                      start.module);
            else
                return CreateComponent<Form>(start.owner, start.module, start.program);
        });
    }
    ~ProgramForm() { ProgramForms::Remove(Name()); }
    ProgramForm(const ProgramForm&) = delete;
    ProgramForm& operator=(const ProgramForm&) = delete;

private:
    static QString Name() { return QString::fromLatin1(Form::staticMetaObject.className()); }
};
