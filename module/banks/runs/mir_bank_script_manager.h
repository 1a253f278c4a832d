#pragma once

#include <memory>
#include <vector>

#include "platform/runtime/text.h"

class TXQuery;
class TZelNonDBField;
class ZelvarCoreScript;

// Runs a layout script of the company's own for one salary file. The script defines BaslikBas, DetayBas and ToplamBas,
// which can read the three queries and the variables. Errors name the script file and the line.
class TMirBankScriptManager {
public:
    using Variables = std::vector<std::pair<QString, std::shared_ptr<TZelNonDBField>>>;

    TMirBankScriptManager(const QString& scriptPath, TXQuery& bankQuery, TXQuery& employeeQuery, TXQuery& detailQuery,
                          const Variables& variables);
    ~TMirBankScriptManager();

    QString GetHeaderLine() { return Line(u"BaslikBas"_s); }
    QString GetDetailLine() { return Line(u"DetayBas"_s); }
    QString GetFooterLine() { return Line(u"ToplamBas"_s); }

private:
    void Execute(const QString& path);
    QString Line(const QString& expression);

    QString scriptPath_;
    std::shared_ptr<ZelvarCoreScript> FCoreSCript;
};

// Returns the paths of the layout scripts in the program's folder.
QStringList FindBankScripts();
