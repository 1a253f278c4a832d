#pragma once

#include <QHash>

#include "platform/data/embedded/definition.h"
#include "platform/data/embedded/engine.h"

// Reads for the functions and procedures of a definition, through one connection.
class ConnectionReader : public EmbeddedReader {
public:
    explicit ConnectionReader(Engine& engine);

    std::optional<std::vector<Variant>> Row(const char* text, std::span<const Variant> parameters) override;
    void Rows(const char* text, std::span<const Variant> parameters,
              const std::function<void(std::span<const Variant>)>& each) override;
    Variant SharedValue(QStringView name) const override;
    void SetSharedValue(QStringView name, const Variant& value) override;

private:
    struct SharedValues;
    StatementPool::BorrowedStatement Prepare(const char* text, std::span<const Variant> parameters);

    Engine& engine_;
    QHash<QByteArray, std::shared_ptr<StatementPool>> prepared_;
    std::shared_ptr<SharedValues> shared_;
};

// Makes a definition's functions callable in the statements of a connection.
void RegisterDefinitionFunctions(Engine& engine, const DatabaseDefinition& definition, EmbeddedReader& reader);
