/*
 * Asks for consent from the lobby when the experiment's variant is 2 or more. CheckConsent waits
 * for the user record and the loaded lobby, fetches the consent state if it is missing, and leaves
 * it to ShowCmpForm to decide whether anything is shown.
 */
using System.Collections;

namespace Duzu;

public sealed partial class LobbyComponent
{
    private static PlayerSession? explainedIn_;

    private static int ConsentVariant => ExperimentController.Variant(ExperimentNames.DUZU_CURATED_ADS_CONSENT);

    private static IEnumerator CheckConsent()
    {
        yield return Wait.Until(() => UserController.Instance.UserFetchComplete && SceneController.Instance.IsLobbyLoaded());
        yield return Wait.EndOfFrame;
        if (ConsentVariant < 2) yield break;
        if (ConsentManagementController.Instance.ConsentFetched) ShowCmpForm();
        else ConsentManagementController.Instance.FetchConsent(ShowCmpForm);
    }

    private static void ShowCmpForm()
    {
        // The fetch can end after the player has left the lobby, so the scene is checked again
        // here.
        if (!ConsentManagementController.Instance.ShouldRequestConsent || !SceneController.Instance.isLobbyScene()) return;
        // Who doesn't want to be asked now isn't at each visit.
        if (ConsentVariant == 3 && explainedIn_ == PlayerSession.Current) return;
        explainedIn_ = PlayerSession.Current;
        LobbyTurn.CountShown();
        if (ConsentVariant == 2) ActionShowConsentPopUp.ShowConsentForm();
        else if (ConsentVariant == 3) ActionController.Instance.RunActionInNextFrame(ActionShowConsentPopUp.Create());
    }
}
