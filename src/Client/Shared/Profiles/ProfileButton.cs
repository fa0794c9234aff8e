namespace Duzu;

/// <summary>
/// A button on another player's card: one of the rows of the feature that it belongs to. Its functions are asked again twice a second.
/// </summary>
public sealed class ProfileButton
{
    /// <summary>The button's name in statistics, such as "add_friend".</summary>
    public required string Name { get; init; }
    /// <summary>The name by which statistics count a press, by the player's id, where that isn't <see cref="Name"/>.</summary>
    public Func<string, string>? Counted { get; init; }
    /// <summary>The place from the left.</summary>
    public int Order { get; init; }
    /// <summary>The name of the button's text, by the player's id.</summary>
    public required Func<string, string> Token { get; init; }
    public Func<string, bool> IsThere { get; init; } = _ => true;
    public Func<string, bool> CanPress { get; init; } = _ => true;
    /// <summary>Whether the button looks plainer than others, as few players come for it.</summary>
    public bool IsQuiet { get; init; }
    /// <summary>Called when the button is pressed, with the player and the button, which waits for an answer.</summary>
    public required Action<PlayerProfileModel, Button> Press { get; init; }
}
