namespace Duzu;

/// <summary>Who the partner at a two-against-two table is.</summary>
public enum TeamPartnerType
{
    NONE = 0,
    FRIENDS = 1,
    STRANGERS = 2,
    COMPUTER = 3,
}
