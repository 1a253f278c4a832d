#pragma once

#include "framework/vouchers/quorvan_provider.h"

// The providers that leave rows in MUHAGEC, of which the accounting module makes its vouchers later.

// Without the integration. The rows of an earlier batch are cancelled where they stand, and at once.
class TLegacyProvider : public TBaseARProvider {
public:
    explicit TLegacyProvider(const ProviderSetup& setup) : TBaseARProvider(setup, u"MUHAGEC"_s) {}

protected:
    void DoProcessOldRecord(const QString& key) override;
    void DoProcessNewRecord() override;
    void DoProcessLogRecord(const QString& message) override;

private:
    void StageLine(const Enteg_rec& line);
};

// Its rows carry their voucher's identity, and a state that tells the accounting module what to do with the old one.
class TOfflineARProvider : public TQuorvanARProvider {
public:
    explicit TOfflineARProvider(const ProviderSetup& setup) : TQuorvanARProvider(setup, u"MUHAGEC"_s) {}

protected:
    void DoProcessLogRecord(const QString& message) override;
    void DoReverseOldRecords(const QString& key) override;
    void DoReplaceOldRecords(const QString& key) override;
    void DoWriteAccList() override;

private:
    void WriteLines();
    void WriteStagingRow(Enteg_rec line);

    // All wait for the next batch, and stand or fall with it.
    QString LogSqlStr;
    std::vector<Enteg_rec> OldList;
    QString ARGuid;
};
