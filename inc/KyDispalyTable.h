// A document's list of displays, one of which is current.
#pragma once

class KyDispalyTable {
public:
    KyDispalyTable();
    KyDispalyTable(const KyDispalyTable&) = delete;
    KyDispalyTable& operator=(const KyDispalyTable&) = delete;
    virtual ~KyDispalyTable();
    void* DisplayHandle() const;  // the current one, or null
};
