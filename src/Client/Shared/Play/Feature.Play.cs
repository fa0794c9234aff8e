namespace Duzu;

public abstract partial class Feature
{
    /// <summary>The player is about to choose a game online.</summary>
    public virtual void OnGameStart() { }
    /// <summary>A bet for it is chosen; it can still change.</summary>
    public virtual void OnBetChosen(RuleType rule, long bet) { }
    /// <summary>The player is expected in a tournament, and another game would keep them.</summary>
    public virtual bool IsTournamentMatchToStart => false;
    /// <summary>What the server says to whom it doesn't let in to a private table.</summary>
    public virtual void OnRefused(PromoData announcement) { }
}
