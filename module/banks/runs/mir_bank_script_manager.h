#pragma once

#include <memory>
#include <vector>

#include "platform/runtime/text.h"

class TXQuery;
class TZelNonDBField;
class ZelvarCoreScript;

// Runs a layout that a company has written itself, for one salary file. The script defines BaslikBas, DetayBas and
// ToplamBas, which read the three queries and the variables. An error names the file, and the line in it.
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

// The paths of those in the program's folder.
QStringList FindBankScripts();
