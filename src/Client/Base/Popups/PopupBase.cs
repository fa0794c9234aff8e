namespace Duzu;

/// <summary>A popup that is called right after <see cref="ActionShowPopup"/> has shown it.</summary>
public interface IPopupInitialize { void OnPopupInitialize(); }
/// <summary>A popup that fills itself each time it's shown.</summary>
public interface IPopupEnable { void OnPopupEnable(); }
/// <summary>A popup that lets go of what it used each time it has been hidden.</summary>
public interface IPopupDisable { void OnPopupDisable(); }
/// <summary>A popup that says what the game server sent.</summary>
public interface IPopupCommon { void ParseData(JSONNode node); }

/// <summary>The base of what fills a popup.</summary>
public abstract class PopupBase : Component
{
    private PopupComponent? popupComponent_;

    /// <summary>Set on popups that are kept, so that they are told each time they are enabled.</summary>
    internal bool callOnEnable;

    public PopupComponent PopupComponent => popupComponent_ ??= GetComponent<PopupComponent>()!;

    /// <summary>Whether the popup is closed: it stays alive, out of sight, for its next use.</summary>
    internal bool IsClosed { private get; set; }
    /// <summary>Whether the popup is in use: it isn't any more once it has closed, until it's opened again. Check this after waiting for an answer.</summary>
    public new bool IsRunning => base.IsRunning && !IsClosed;

    /// <summary>Whether the popup goes by itself and is in nobody's way: the back key passes it by.</summary>
    public virtual bool GoesByItself => false;

    /// <summary>Whether popups that wait for a free screen may open while this one shows.</summary>
    public virtual bool LetsOthersCome => false;

    /// <summary>Whether the popup leaves no room for news: they wait until it has closed.</summary>
    public virtual bool IsFull => false;

    /// <summary>Called for the back key or a press beside the popup; true when the popup has dealt with it itself.</summary>
    public virtual bool OnBack() => false;

    /// <summary>
    /// Collects what a button brings, for a player who would just close the popup. When that fails, as without a connection, the popup closes all the same:
    /// its rewards are offered again.
    /// </summary>
    protected async Task CollectAndGo(Button button, Func<Task> collect)
    {
        if (!button.Interactable) return;
        var showing = PopupComponent.Showing;
        await collect();
        if (button.Exists() && button.Interactable) showing.Hide();
    }

    protected override void OnEnabled()
    {
        if (callOnEnable && this is IPopupEnable popup) Fill(popup);
    }

    private readonly List<Action> followedWhileShown_ = [];

    /// <summary>Lets a popup fill itself. All news that it begins to follow while it does so is followed until it's hidden.</summary>
    internal void Fill(IPopupEnable popup) => Within(followedWhileShown_, popup.OnPopupEnable);
    internal void OnHidden() => LetGo(followedWhileShown_);

    protected void Hide() => PopupController.Instance.HidePopup(PopupComponent);
}
