namespace Duzu;

/// <summary>The variant that a match is played by; servers and stored settings know it by number.</summary>
public enum RuleType
{
    /// <summary>Any rule, in configurations that are looked up by rule.</summary>
    ANY = -1,
    NONE = 0,
    CLASSIC = 1,
    MASTER = 2,
    BOLT = 3,
    SCORE = 4,
    DEATH = 5,
    CTF = 6,
    SMALL = 7,
    RUSH = 8,
    PARCHEESI = 9,
    DASH_DEATH = 21,
}
