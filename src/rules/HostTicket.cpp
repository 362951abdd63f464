/*
 * Turns a ticket into signed text and back through one field list; what does not verify as a
 * record yields no ticket, never a blank one.
 */
#include "rules/HostTicket.h"

#include "runtime/device/SignedRecord.h"

namespace zumo {

std::string HostTicket::signedWith(std::string_view key) const {
    auto ticket = *this;
    return signedRecord(fieldsOf(ticket), key);
}

std::optional<HostTicket> HostTicket::verified(std::string_view text, std::string_view key) {
    auto said = verifiedRecord(text, key);
    if (!said.isRecord()) return {};
    HostTicket ticket;
    fillFields(ticket, said);
    return ticket;
}

} // namespace zumo
