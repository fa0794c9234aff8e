/*
 * Hides the login buttons on creation, gives the loading bar its first push and hands the scene's
 * parts to whoever runs the login. The push goes through UpdateLoginProgressAction, like other
 * steps of the login.
 */
using System.Collections;

namespace Duzu;

/// <summary>What the loading scene offers to steps. Its object is tagged "loadingComponentHolder".</summary>
public partial class LoadingComponentHolder : Component
{
    [Bound] private LoginButtonHolderComponent loginButtonHolderComponent = null!;
    [Bound(Optional = true)] private SceneObject? consentPopup = null;

    public LoadingSceneComponent LoadingComp => GetComponent<LoadingSceneComponent>()!;

    protected override void OnCreated() => loginButtonHolderComponent.Object.SetActive(false);

    protected override void OnStarted() => StartRoutine(Begin());

    private static IEnumerator Begin()
    {
        // The rest of this frame's start-up runs before the bar's goal moves by .1.
        yield return Wait.EndOfFrame;
        UpdateLoginProgressAction.Create(.1f).RunAction();
    }

    public LoginButtonHolderComponent GetLoginButtonHolderComponent() => loginButtonHolderComponent;

    public void SendSupportEmail() => Utils.SendSupportEmail();

    /// <summary>False when the scene has no consent layer.</summary>
    public bool ShowConsent()
    {
        // The layer is optional, so callers must heed the result.
        consentPopup?.SetActive(true);
        return consentPopup != null;
    }
}
