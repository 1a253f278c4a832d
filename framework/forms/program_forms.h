#pragma once

#include <QStringList>
#include <functional>

#include "platform/components/component.h"

class TForm;

// The values with which a program of the menu is opened. Each window uses those that it needs.
struct ProgramStart {
    TComponent* owner = nullptr;
    int module = -1;
    int program = -1;
    int textModulePosition = -1;   // position of the module whose texts are shown
    bool hasControlRules = false;  // there are rules for single controls
    QString caption;
    QString reportId;  // identifies a report's templates and results
    QString table;     // the table to open, for a form that serves several
    QStringList columnTitles;
    // The company's current month, and its part if the month is paid in parts.
    int year = 0;
    int month = 0;
    int partOfMonth = 0;
};

// The windows of the programs, by the names of their classes. Each window registers itself in its source file:
//   const ProgramForm<TPuanBilForm> registration;
class ProgramForms {
public:
    // Opens a program. Returns null if the program has done its work without a window.
    using Maker = std::function<TForm*(const ProgramStart&)>;

    static void Add(const QString& className, Maker maker);
    static void Remove(const QString& className);
    static const Maker* Find(const QString& className);  // null if no such window is registered
};

// Registers a form as the window of a program. If a form needs more than owner, module and program, it has a static
// function Open, which gets the ProgramStart.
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
