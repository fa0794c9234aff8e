namespace Duzu;

/// <summary>Right after <see cref="ActionShowPopup"/> has shown it.</summary>
public interface IPopupInitialize { void OnPopupInitialize(); }
/// <summary>Each time a popup is shown: the place to fill it.</summary>
public interface IPopupEnable { void OnPopupEnable(); }
/// <summary>Each time a popup has been hidden: the place to let go.</summary>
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

    /// <summary>A closed popup stays alive, out of sight, for its next use.</summary>
    internal bool IsClosed { private get; set; }
    /// <summary>Whether it runs: not from closing until somebody wants the popup again. Whoever has waited for an answer asks it.</summary>
    public new bool IsRunning => base.IsRunning && !IsClosed;

    /// <summary>Whether the popup is in nobody's way: the back key passes it by.</summary>
    public virtual bool GoesByItself => false;

    /// <summary>Whether what waits for a free screen comes although the popup is there.</summary>
    public virtual bool LetsOthersCome => false;

    /// <summary>Whether the popup leaves no room for news: they wait until it has closed.</summary>
    public virtual bool IsFull => false;

    /// <summary>Told of the back key; true when the popup dealt with it itself.</summary>
    public virtual bool OnBack() => false;

    /// <summary>
    /// Collects what a button brings, also for whoever just wants to go on. Where it can't be had, as without a connection, nobody is kept here: it's offered
    /// again.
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

    /// <summary>Lets a popup fill itself. What is followed there ends when the popup is hidden.</summary>
    internal void Fill(IPopupEnable popup) => Within(followedWhileShown_, popup.OnPopupEnable);
    internal void OnHidden() => LetGo(followedWhileShown_);

    protected void Hide() => PopupController.Instance.HidePopup(PopupComponent);
}
