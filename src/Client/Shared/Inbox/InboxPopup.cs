/*
 * Opens the inbox on the tab that the controller chooses, keeps it current while it's shown, and
 * offers one button for all gifts. News from the controller reloads the view and then the button;
 * a tab switch or a new window size updates the button alone. On closing, the current tab's
 * features are told once more that their items were seen.
 */
namespace Duzu;

/// <summary>All that waits for the player to be read, taken or answered.</summary>
public sealed class InboxPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private InboxView view => GetComponent<InboxView>()!;

    private const string openSource = "inbox_lobby";

    [Bound] private SceneObject Head = null!, TakeAll = null!;
    [Bound] private Label TakeAllText = null!;

    protected override void OnCreated() => view.OnTabSwitched += ShowTakeAll;

    public void OnPopupEnable()
    {
        // The tab comes first, because Count reports the current one. Following the news before
        // the fetch lets updates told meanwhile reach the list.
        view.ApplyPreferredOrDefaultTab();
        Count("open");
        Follow(InboxController.Instance.UnseenMsgChange, OnNewData);
        Log.Watch(LettersInboxHandler.Instance.Fetch());
    }

    public void OnPopupDisable()
    {
        // What has arrived meanwhile has been seen, too.
        InboxController.NullableInstance?.GetTabFeatureHandler(view.CurrentTab).OnTabView();
        Count("close");
    }

    private void Count(string what) => TW.StatsController.CountV2("popup", 1, "inbox", what, openSource, $"{view.CurrentTab}");

    private void OnNewData(int count)
    {
        view.ReloadData();
        ShowTakeAll();
    }

    protected override void OnRectChanged() => ShowTakeAll();

    private void ShowTakeAll()
    {
        var gifts = LettersInboxHandler.Instance.Letters.Count(letter => letter.gift.Exists);
        // A single gift is left to its own letter's button: 1 hides this one, 2 show it, and only
        // among the announcements.
        TakeAll.SetActive(gifts > 1 && view.CurrentTab == InboxTabType.Announcements);
        // A broad window is low: there the button stands beside the tabs, and the letters have its room.
        var place = PopupLayer.IsBroad(Frame.Size) ? Head : PopupComponent.Content!;
        if (TakeAll.Parent != place) TakeAll.SetParent(place, false);
        TakeAllText.UpdateTokenAndRefresh("INBOX_TAKE_ALL", ("NUM", $"{gifts}"));
    }

    private void OnInfoClick()
    {
        SoundManager.Instance.PlayClickSound();
        ActionShowGenericPopup.Create("INBOX_TITLE", "INBOX_INFO", primaryButtonText: "PRIVACY_OKAY", showClose: true).RunAction();
    }

    private Task OnTakeAll(Button button) => LettersInboxHandler.Instance.TakeGifts(button);
}
