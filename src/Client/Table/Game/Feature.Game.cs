namespace Duzu;

public abstract partial class Feature
{
    /// <summary>Called when a game online is left, and the server has been asked what it was worth.</summary>
    public virtual void OnGameLeft() { }

    /// <summary>Asks whoever would lose something by leaving, in place of the usual question, and takes the way out. False when nothing is lost.</summary>
    public virtual bool WarnWhoLeaves(Action leave) => false;
    /// <summary>Asks why before it calls the way out, which takes the reason; false when there is nothing to ask.</summary>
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
