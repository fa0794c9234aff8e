namespace Duzu;

public abstract partial class Feature
{
    /// <summary>A game online is left, and the server has been asked what it was worth.</summary>
    public virtual void OnGameLeft() { }

    /// <summary>Leaving costs something: asks in place of the usual question, and takes the way out. False when nothing is lost.</summary>
    public virtual bool WarnWhoLeaves(Action leave) => false;
    /// <summary>Asks why before it calls the way out, which takes the reason; false when there is nothing to ask.</summary>
    public virtual bool AskWhy(Action<string> leave) => false;
    /// <summary>Keeps whoever leaves at the table for a moment; the feature then leads to the lobby itself.</summary>
    public virtual bool StaysAfterLeaving() => false;
    /// <summary>What must not be interrupted goes on without the match.</summary>
    public virtual bool ShouldReconnect() => true;
    /// <summary>Friends are to talk at the table.</summary>
    public virtual bool WantsVoices => false;
    /// <summary>One figure a chest slot, for the server to know whether a chest can be won.</summary>
    public virtual string ChestSlotStatus => "";
    /// <summary>What comes between this game and the next one.</summary>
    public virtual Task BeforeNextGame() => Task.CompletedTask;
    /// <summary>Asks whoever wants another game whether friends go on talking in it; false when there is nothing to ask.</summary>
    public virtual bool AskToTalkOn(Action<bool> answer) => false;
}
