namespace Duzu;

public abstract partial class Feature
{
    /// <summary>Called when the player has left an online game, and their new receipt has been asked for.</summary>
    public virtual void OnGameLeft() { }

    /// <summary>
    /// Warns a player who would lose something of this feature by leaving the game, in place of the usual question, and calls <paramref name="leave"/> if they
    /// still want to leave. False when nothing would be lost.
    /// </summary>
    public virtual bool WarnWhoLeaves(Action leave) => false;
    /// <summary>Asks the player why they leave the game, then calls <paramref name="leave"/> with their reason. False when there is nothing to ask.</summary>
    public virtual bool AskWhy(Action<string> leave) => false;
    /// <summary>Whether whoever leaves is kept at the table for a moment; the feature then leads to the lobby itself.</summary>
    public virtual bool StaysAfterLeaving() => false;
    /// <summary>Whether the lost line of a match may be opened again; false while something must not be interrupted.</summary>
    public virtual bool ShouldReconnect() => true;
    /// <summary>Whether friends are to talk at the table.</summary>
    public virtual bool WantsVoices => false;
    /// <summary>The state of the chest slots, one figure for each, for the server to know whether a chest can be won.</summary>
    public virtual string ChestSlotStatus => "";
    /// <summary>Shows what comes between this game and the next one.</summary>
    public virtual Task BeforeNextGame() => Task.CompletedTask;
    /// <summary>Asks whoever wants another game whether friends go on talking in it; false when there is nothing to ask.</summary>
    public virtual bool AskToTalkOn(Action<bool> answer) => false;
}
