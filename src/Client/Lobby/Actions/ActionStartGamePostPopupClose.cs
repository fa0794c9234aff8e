namespace Duzu;

/// <summary>What stood between two games has been closed: the next one begins, unless one is being played.</summary>
public sealed class ActionStartGamePostPopupClose : BoardAction
{
    public override bool IsQueueable() => false;

    public override void Start()
    {
        if (PersistentComponent.Exists() && !GameController.Instance.IsActive())
        {
            TWLogger.Log("Starting next post popup close");
            GameController.Instance.StartNextGameOnClose();
        }
        OnComplete();
    }
}
