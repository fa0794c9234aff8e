namespace Duzu;

/// <summary>Something to be done with another player, on their card: one of its feature's rows. It's asked again twice a second.</summary>
public sealed class ProfileButton
{
    /// <summary>"add_friend", as statistics call it.</summary>
    public required string Name { get; init; }
    /// <summary>What reports call a press where they know it by another name: of the player with that id.</summary>
    public Func<string, string>? Counted { get; init; }
    /// <summary>The place from the left.</summary>
    public int Order { get; init; }
    /// <summary>What it says of the player with that id.</summary>
    public required Func<string, string> Token { get; init; }
    public Func<string, bool> IsThere { get; init; } = _ => true;
    public Func<string, bool> CanPress { get; init; } = _ => true;
    /// <summary>Whether the button is for something that few come for.</summary>
    public bool IsQuiet { get; init; }
    /// <summary>Called when it's pressed, with the button, which waits for an answer.</summary>
    public required Action<PlayerProfileModel, Button> Press { get; init; }
}
