using System.Collections;

namespace Duzu;

/// <summary>Gives thanks for what was bought, all at once.</summary>
public sealed class ActionShowStoreRewardPopup : PopupAction
{
    private DuzuRewards granted_ = new();

    /// <param name="granted">The rewards, with the pack's id as their source.</param>
    public static ActionShowStoreRewardPopup Create(DuzuRewards granted) => new() { granted_ = granted };

    public override void Start()
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.NEW_STORE_REWARD_POPUP) is { } popup && popup.GetComponent<NewStoreReward>()!.Init(granted_))
            PopupController.Instance.ShowPopup(popup);
    }

    /// <summary>
    /// Shows all that was bought in one popup; ends when the player has closed it. Things that are only lent have a popup of their own.
    /// </summary>
    internal static IEnumerator Show(DuzuRewards granted)
    {
        if (granted.IsLoan) yield break;
        Create(granted).RunAction();
        if (!PopupController.Instance.IsActiveOrQueued(POPUPS.NEW_STORE_REWARD_POPUP)) yield break;
        yield return Wait.Until(() => !PopupController.Instance.IsActiveOrQueued(POPUPS.NEW_STORE_REWARD_POPUP));
        granted.IsSeen = true;
        // Pieces alone have been shown with what they belong to.
        if (NewStoreReward.PiecesOf(granted) != null) granted.fragments = null;
    }
}
