namespace Duzu;

/// <summary>Opens a player's card: in the lobby the player's own, at a table that of the seat.</summary>
public sealed class ActionShowPlayerProfile : PopupAction
{
    private int index_;

    public static ActionShowPlayerProfile Create(int index = -1) => new() { index_ = index };

    public override void Start() => PopupController.Instance.CreateAndGetPopupAsync(POPUPS.PLAYER_PROFILE_POPUP, popup =>
    {
        if (popup?.GetComponent<PlayerProfile>() is not { } profile) return;
        if (SceneController.Instance.isGameScene()) profile.SetotherPlayerProfile(index_);
        else profile.SetUserPlayerProfile();
        PopupController.Instance.ShowPopup(popup);
    });
}
