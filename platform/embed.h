// Documents of other programs that a drawing embeds, and their items. Hosts derive from both.
#pragma once
#include "platform/dc.h"
#include "platform/error.h"

class COleClientItem {
public:
    virtual ~COleClientItem() = default;
    // Aspect -1; may throw CException*; the answer is ignored.
    virtual BOOL Draw(CDC* dc, const RECT* bounds, int aspect) = 0;
    virtual void Close(int option) {}  // 1: do not save
    virtual void Release() { delete this; }
};

// Released in this order: the item's Close(1), RemoveItem, the item's Release(), then the document is deleted.
class COleDocument {
public:
    virtual ~COleDocument() = default;
    virtual void RemoveItem(COleClientItem* item) {}
};
