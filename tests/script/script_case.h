#pragma once

#include <QStringList>
#include <vector>

struct ScriptCase {
    QString path;
    QString title;
    int line = 0;
    QStringList script;
    QStringList expected;
};

// Of files, and of all files in folders.
std::vector<ScriptCase> ReadScriptCases(const QStringList& paths);

// What the script prints on a new script control, and how it fails.
QStringList RunScript(const QString& script, int timeout);
