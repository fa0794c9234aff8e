/*
 * Numbers the stages of a rematch offer, with no offer as the default 0.
 */
namespace Duzu;

public enum RematchStatus
{
    NONE = 0,
    PENDING = 1,
    ACCEPT = 2,
    REJECT = 3,
}
