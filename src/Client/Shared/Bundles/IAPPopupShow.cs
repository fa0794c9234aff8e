namespace Duzu;

/// <summary>An offer for money that may stand between two games.</summary>
public interface IIAPPopup
{
    /// <summary>The offer's priority: the highest comes first. Offers pass their priorities on, so that each has its turn.</summary>
    int GetIAPPopupPriority();
    void SetIapPopupPriority(int priority);
    bool CanShowIapPopup();
    /// <summary>The name by which the offer is remembered: "bundlepopup".</summary>
    string GetPopupNameIap();
    /// <summary>The popup, ready to be shown; null when the offer can't be shown after all.</summary>
    /// <param name="statsInfo">The reason why it's shown, for statistics.</param>
    SceneObject? ShowIapPopup(string statsInfo);
}

/// <summary>An offer that shows itself when the player comes into the lobby, and takes its turn between games. Its class is found by itself.</summary>
/// <param name="popup">One of the <see cref="POPUPS"/>.</param>
/// <param name="name">The name by which the offer is remembered.</param>
/// <param name="iapPriority">The offer's first priority between two games.</param>
public abstract class OfferAutoShow(int popup, string name, int iapPriority) : ILobbyAutoShow, IIAPPopup
{
    /// <summary>The source of an offer that shows itself in the lobby; between games it's another one.</summary>
    protected const string InLobby = "lobby";

    private int iapPriority_ = iapPriority;

    public int GetPopUpId() => popup;
    public virtual int GetPriority() => 400;
    public bool Sells => true;
    public bool CanShow() => IsThere();
    public void GetPopUp(Action<SceneObject?> onLoaded) => onLoaded(Create(InLobby));
    public virtual void OnShowComplete(bool shown) { }

    /// <summary>Whether there is something for the player that they haven't seen too often.</summary>
    protected abstract bool IsThere();
    /// <summary>Whether there is something for the player between two games.</summary>
    protected virtual bool IsThereBetweenGames() => IsThere();
    /// <summary>The popup, ready to be shown; null when it has ended meanwhile.</summary>
    protected abstract SceneObject? Create(string source);

    public int GetIAPPopupPriority() => iapPriority_;
    public virtual void SetIapPopupPriority(int priority) => iapPriority_ = priority;
    public string GetPopupNameIap() => name;
    /// <summary>Whether the offer never comes twice in a row, so that other offers have their turn.</summary>
    protected virtual bool TakesTurns => true;
    public bool CanShowIapPopup() => !(TakesTurns && DuzuCache.LastShownIapPopup == name) && IsThereBetweenGames();

    public SceneObject? ShowIapPopup(string statsInfo)
    {
        if (Create(statsInfo) is not { } popup) return null;
        DuzuCache.LastShownIapPopup = name;
        return popup;
    }
}

/// <summary>Shows one offer between two games, each time another one.</summary>
public sealed class IAPPopupShow : WeakSingleTon<IAPPopupShow>
{
    private List<IIAPPopup> iapPopupShowList = [.. typeof(IIAPPopup).Assembly.GetTypes()
        .Where(type => type.IsAssignableTo(typeof(IIAPPopup)) && type is { IsClass: true, IsAbstract: false })
        .Select(type => (IIAPPopup)Activator.CreateInstance(type)!).OrderBy(popup => popup.GetIAPPopupPriority())];

    internal IEnumerable<IIAPPopup> InTurn
    {
        get
        {
            RotateBasedOnLastShownPopup();
            return Enumerable.Reverse(iapPopupShowList);
        }
    }

    /// <summary>Gives the offer after the one that was shown last the highest priority.</summary>
    private void RotateBasedOnLastShownPopup()
    {
        IIAPPopup[] all = [.. Enumerable.Reverse(iapPopupShowList).Where(popup => popup is not EppLobbyAutoShow)];
        var next = Array.FindIndex(all, popup => popup.GetPopupNameIap() == DuzuCache.LastShownIapPopup) + 1;
        var priorities = Array.ConvertAll(all, popup => popup.GetIAPPopupPriority());
        foreach (var (popup, priority) in all[next..].Concat(all[..next]).Zip(priorities)) popup.SetIapPopupPriority(priority);
        iapPopupShowList = [.. iapPopupShowList.OrderBy(popup => popup.GetIAPPopupPriority())];
    }

    /// <param name="callback">Begins the next game: at once when there is nothing to offer, else when the offer is closed, however that is.</param>
    public void ShowIapPopups(Action callback)
    {
        var source = "potential_payer_" + EcpmPotentialPayer.Instance.clientStatKey;
        if (InTurn.FirstOrDefault(popup => LobbyEntries.Ask(popup.CanShowIapPopup))?.ShowIapPopup(source) is not { } shown)
        {
            callback();
            return;
        }
        DuzuCache.ShownIapPopupCount++;
        PopupController.Instance.ShowPopup(shown, statOverride: shown.GetComponent<PopupComponent>()!.PopUpTrackingData);
        shown.GetComponent<PopupComponent>()!.SetHideCallBack(() => DuzuRewardController.Instance.GoOnAfter(callback));
    }
}
