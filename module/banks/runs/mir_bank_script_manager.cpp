/*
 * Sets up a script engine for one salary file and asks it for the file's lines. The constructor
 * first makes the queries and variables known to the engine, then executes the shared macro file
 * and the layout script. After that, each line is the result of evaluating one of the script's
 * functions, which read whatever rows the queries are on at that moment.
 */
#include "module/banks/runs/mir_bank_script_manager.h"

#include <QDir>

#include "framework/data/zel_com_query.h"
#include "framework/data/zel_field.h"
#include "framework/foundation/folders.h"
#include "framework/script/core_script.h"
#include "platform/services/text_file.h"
#include "platform/services/whole_file.h"

namespace {

// Searches only the program's folder, since anybody might have placed a file in the current folder.
QString MacroPath() {
    const QString name = u"PERSONEL MAAS ODEME.VBSMACRO"_s;
    const QString found = FindFileBelow(GetProgramFolder(), name);
    // If the search finds nothing, this is the path where the macro file is expected.
    return found.isEmpty() ? GetProgramFolder() + name : found;
}

template <class Call>
auto AddFileNameToErrors(const QString& path, Call call) {
    try {
        return call();
    } catch (Exception& error) {
        error.SetMessage(QFileInfo(path).fileName() + u"\r\n"_s + error.Message());
        // Rethrows the same exception object, so callers can still catch it by its own type.
        throw;
    }
}

}  // namespace

TMirBankScriptManager::TMirBankScriptManager(const QString& scriptPath, TXQuery& bankQuery, TXQuery& employeeQuery,
                                             TXQuery& detailQuery, const Variables& variables)
    : scriptPath_(scriptPath), FCoreSCript(CreateCoreScript(GetThreadStackGlobal())) {
    for (const auto& [name, query] :
         {std::pair{u"DETAILQ"_s, &detailQuery}, {u"EMPLOYEQ"_s, &employeeQuery}, {u"BANKQ"_s, &bankQuery}})
        FCoreSCript->AddObject(name, std::make_shared<TZelComQuery>(query, false, GetThreadStackGlobal()), false);
    for (const auto& [name, field] : variables) FCoreSCript->AddObject(name, field, false);
    // The macros go first, so that the layout script can use them as soon as it is executed.
    Execute(MacroPath());
    Execute(scriptPath);
}

TMirBankScriptManager::~TMirBankScriptManager() { FCoreSCript->Reset(); }

void TMirBankScriptManager::Execute(const QString& path) {
    const QString text = ReadTextFile(path);
    AddFileNameToErrors(path, [&] { FCoreSCript->ExecuteStatement(text); });
}

QString TMirBankScriptManager::Line(const QString& expression) {
    return AddFileNameToErrors(scriptPath_, [&] {
        const Variant line = FCoreSCript->Eval(expression);
        // A function that returns nothing gives an empty line, which the salary file leaves out.
        return line.IsNothing() ? QString() : line.ToText();
    });
}

QStringList FindBankScripts() {
    QStringList paths;
    // Sorted by name, so the order doesn't depend on the file system.
    for (const QFileInfo& file : QDir(GetProgramFolder()).entryInfoList({u"*.MaasOdemeVBS"_s}, QDir::Files, QDir::Name))
        paths.append(file.filePath());
    return paths;
}
