#include "framework/foundation/message_texts.h"

#include <QFile>
#include <array>
#include <mutex>
#include <unordered_map>

#include "framework/foundation/module_numbers.h"

namespace {

class TextSet {
public:
    QString Find(int moduleNo, int textNo) {
        std::call_once(read_, [&] { Read(moduleNo); });
        const auto found = texts_.find(textNo);
        return found == texts_.end() ? Missing(moduleNo, textNo) : found->second;
    }

private:
    void Read(int moduleNo);
    QString Missing(int moduleNo, int textNo);

    std::once_flag read_;
    std::unordered_map<int, QString> texts_;
    std::mutex mutex_;
    std::unordered_map<int, QString> missing_;
};

void TextSet::Read(int moduleNo) {
    QFile file(u":/texts/%1.txt"_s.arg(moduleNo));
    if (!file.open(QIODevice::ReadOnly)) return;
    const QString content = QString::fromUtf8(file.readAll());
    for (const QStringView line : QStringView(content).tokenize(u'\n', Qt::SkipEmptyParts)) {
        const qsizetype tab = line.indexOf(u'\t');
        QStringView text = line.sliced(tab + 1);
        if (text.size() > 1 && text.startsWith(u'"') && text.endsWith(u'"')) text = text.sliced(1, text.size() - 2);
        texts_.emplace(line.first(tab).toInt(), text.toString());
    }
}

QString TextSet::Missing(int moduleNo, int textNo) {
    const std::lock_guard lock(mutex_);
    const auto [entry, isNew] = missing_.try_emplace(textNo, u"Metin %1/%2"_s.arg(moduleNo).arg(textNo));
    if (isNew) qWarning("Module %d has no text %d", moduleNo, textNo);
    return entry->second;
}

}  // namespace

QString MessageText(int moduleNo, int textNo) {
    static std::array<TextSet, ModuleCount> sets;
    return sets[size_t(GetModulIndex(moduleNo))].Find(moduleNo, textNo);
}
