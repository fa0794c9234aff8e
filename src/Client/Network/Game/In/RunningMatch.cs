namespace Duzu;

/// <summary>
/// What packets must know to be read: the match they belong to, and who plays it here.
/// The game controller fills it in; without one a packet reads as in a game with one die.
/// </summary>
public static class RunningMatch
{
    public static Func<RuleType> RuleType { get; set; } = () => Duzu.RuleType.NONE;

    /// <summary>The number of a room, or of the running match's room when there is no id.</summary>
    public static Func<string, int> RoomNumber { get; set; } = Utils.getRoomNum;

    public static Func<string> PlayerId { get; set; } = () => "";

    public static bool IsParcheesi => RuleType() == Duzu.RuleType.PARCHEESI;
}
