/*
 * Turns connection strings into settings, and settings into open connections. Parse cuts the text
 * into names and values, and ToText writes them back so that Parse can read them again. Open uses
 * the setting Provider to pick a factory from a registry that all threads share under one mutex. A
 * driver must therefore be registered before a connection to it is opened.
 */
#include "platform/data/driver.h"

#include <map>
#include <mutex>

namespace {

// Removes a value from the beginning of `text`, up to the next semicolon, and returns it. A value in quotes may contain
// semicolons, and quotes if they are doubled.
QString ExtractValue(QStringView& text) {
    text = text.trimmed();
    if (text.isEmpty() || (text[0] != u'"' && text[0] != u'\'')) {
        const qsizetype end = text.indexOf(u';');
        const QStringView value = end < 0 ? text : text.first(end);
        text = end < 0 ? QStringView() : text.sliced(end + 1);
        return value.trimmed().toString();
    }
    const QChar quote = text[0];
    QString value;
    qsizetype i = 1;
    for (; i < text.size(); ++i) {
        // At a doubled quote, `i` moves to the second one, which is added once; a single quote
        // ends the value. So "a;b""c" gives a;b"c. Whatever stands between the closing quote and
        // the next semicolon is dropped.
        if (text[i] == quote && (i + 1 == text.size() || text[++i] != quote)) break;
        value += text[i];
    }
    const qsizetype end = text.indexOf(u';', std::min(i, text.size()));
    text = end < 0 ? QStringView() : text.sliced(end + 1);
    return value;
}

QString QuoteIfNeeded(const QString& value) {
    // Blanks at either end need quotes because ExtractValue trims a bare value. A quote further
    // inside needs none, since ExtractValue only looks at the first character.
    const bool plain =
        !value.contains(u';') && !value.startsWith(u'"') && !value.startsWith(u'\'') && value.trimmed() == value;
    return plain ? value : u'"' + QString(value).replace(u'"', u"\"\""_s) + u'"';
}

struct Registry {
    std::mutex mutex;
    std::map<QString, SqlDrivers::Factory> factories;  // the key is the provider's name in lower case
};
Registry& Drivers() {
    static Registry registry;
    return registry;
}

}  // namespace

QString ConnectionSettings::Value(QStringView name) const {
    for (const auto& [key, value] : values)
        if (SameName(key, name)) return value;
    return {};
}

ConnectionSettings ConnectionSettings::Parse(QStringView connectionString) {
    ConnectionSettings settings;
    while (!connectionString.isEmpty()) {
        const qsizetype equals = connectionString.indexOf(u'=');
        const qsizetype semicolon = connectionString.indexOf(u';');
        // Without another equals sign, the rest holds no setting and is ignored.
        if (equals < 0) break;
        if (semicolon >= 0 && semicolon < equals) {  // a name without a value is skipped
            connectionString = connectionString.sliced(semicolon + 1);
            continue;
        }
        const QString name = connectionString.first(equals).trimmed().toString();
        connectionString = connectionString.sliced(equals + 1);
        settings.values.emplace_back(name, ExtractValue(connectionString));
    }
    return settings;
}

QString ConnectionSettings::ToText() const {
    QString text;
    for (const auto& [name, value] : values) text += name + u'=' + QuoteIfNeeded(value) + u';';
    return text;
}

std::chrono::steady_clock::time_point& StatementDeadline() {
    static thread_local auto deadline = std::chrono::steady_clock::time_point::max();
    return deadline;
}

void SqlDrivers::Register(const QString& provider, Factory factory) {
    const std::lock_guard lock(Drivers().mutex);
    Drivers().factories[LowerAscii(provider)] = std::move(factory);
}

std::unique_ptr<SqlDriver> SqlDrivers::Open(const ConnectionSettings& settings) {
    // Only the part before the first dot counts, so Embedded.2 selects the driver Embedded.
    const QString provider = settings.Value(u"Provider").section(u'.', 0, 0);
    Factory factory;
    {
        // The factory is copied under the lock but called after its release. A slow connection
        // then doesn't hold up other threads, and a factory may use the registry itself.
        const std::lock_guard lock(Drivers().mutex);
        const auto found = Drivers().factories.find(LowerAscii(provider));
        if (found != Drivers().factories.end()) factory = found->second;
    }
    if (!factory)
        throw ESqlError({{u"Provider"_s, u"Veritabanı sağlayıcısı bulunamadı: '%1'"_s.arg(provider), u"IM002"_s, 0}});
    return factory(settings);
}
