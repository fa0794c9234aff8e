namespace Duzu;

/// <summary>Asks which of several guests who have played here goes on.</summary>
public sealed class GuestsPopup : PopupBase
{
    private const int InRow = 2;
    private const float RowHeight = 344;

    [Bound] private ScrollView View = null!;
    [Bound] private SceneObject Guests = null!;
    [Bound] private GuestCard Guest = null!;
    [Bound] private Button NewPlayer = null!;

    /// <param name="guests">The guests by their tokens.</param>
    public static void Show(Dictionary<string, UserModel> guests)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.GUESTS_POPUP) is not { } popup) return;
        popup.GetComponent<GuestsPopup>()!.Init(guests);
        PopupController.Instance.ShowPopup(popup);
    }

    public void Init(Dictionary<string, UserModel> guests)
    {
        foreach (var card in Guests.GetComponentsInChildren<GuestCard>().ToArray()) card.Object.Destroy();
        foreach (var (token, player) in guests)
            Views.Copy(Guest, Guests).Init(player, () => GoOnAs(token));
        NewPlayer.Object.SetActive(guests.Values.Any(IsLeaving));
        View.GetComponent<LayoutItem>()!.PreferredHeight = guests.Count > InRow ? 2 * RowHeight : RowHeight;
    }

    /// <summary>Whether a guest's account is being deleted: they can take that back for some weeks, and needn't wait so long to begin anew.</summary>
    internal static bool IsLeaving(UserModel guest) => guest.DeleteAccountStarted;

    private void OnNewPlayer() => GoOnAs("");

    private void GoOnAs(string token)
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
        LoginController.GoOnAs(token);
    }
}

public sealed class GuestCard : Component
{
    [Bound] private Portrait Face = null!;
    [Bound] private Label Name = null!;

    public void Init(UserModel player, Action onChosen)
    {
        Face.Show(player.Pid, player.SnAvatarId);
        Name.Text = player.Name;
        GetComponent<Button>()!.SetClickListener(onChosen);
    }
}
