/*
 * Gives loading actions a way to the scene component and the login buttons, and adds the first
 * tenth of the progress once the scene has started.
 */
using System.Collections;

namespace Duzu;

/// <summary>What the loading scene offers to steps. Its object is tagged "loadingComponentHolder".</summary>
public partial class LoadingComponentHolder : Component
{
    [Bound] private LoginButtonHolderComponent loginButtonHolderComponent = null!;

    public LoadingSceneComponent LoadingComp => GetComponent<LoadingSceneComponent>()!;

    /// <summary>
    /// Stays off until a step needs it, as HideLoginButtonAction does for its spinner.
    /// </summary>
    protected override void OnCreated() => loginButtonHolderComponent.Object.SetActive(false);

    protected override void OnStarted() => StartRoutine(Begin());

    private static IEnumerator Begin()
    {
        yield return Wait.EndOfFrame;
        UpdateLoginProgressAction.Create(.1f).RunAction();
    }

    public LoginButtonHolderComponent GetLoginButtonHolderComponent() => loginButtonHolderComponent;

    public void SendSupportEmail() => Utils.SendSupportEmail();
}
