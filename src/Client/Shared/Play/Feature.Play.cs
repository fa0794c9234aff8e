namespace Duzu;

public abstract partial class Feature
{
    /// <summary>Told when the player is about to choose a game online.</summary>
    public virtual void OnGameStart() { }
    /// <summary>Told when the player has chosen a bet for an online game; it can still change.</summary>
    public virtual void OnBetChosen(RuleType rule, long bet) { }
    /// <summary>
    /// Asks before a game that would cost the player something of this feature's. Returns whether they play all the same. See
    /// <see cref="BeforeGame"/>.
    /// </summary>
    public virtual Task<bool> AskBeforeGame(RuleType rule, GameType type, long bet) => Task.FromResult(true);
    /// <summary>Gets the server's announcement when it hasn't let the player in to a private table.</summary>
    public virtual void OnRefused(PromoData announcement) { }
}
