namespace Duzu;

public abstract partial class Feature
{
    /// <summary>Told when the player is about to choose a game online.</summary>
    public virtual void OnGameStart() { }
    /// <summary>Told when a bet for it is chosen; it can still change.</summary>
    public virtual void OnBetChosen(RuleType rule, long bet) { }
    /// <summary>
    /// Asks before another game that would cost the player something here, and answers whether they play all the same. See <see cref="BeforeGame"/>.
    /// </summary>
    public virtual Task<bool> AskBeforeGame(RuleType rule, GameType type, long bet) => Task.FromResult(true);
    /// <summary>Gets what the server says to whom it doesn't let in to a private table.</summary>
    public virtual void OnRefused(PromoData announcement) { }
}
