/*
 * Passes on each loaded part as login progress.
 */
namespace Duzu;

public sealed class LoadingFeature : Feature
{
    public override void OnLoading(float part) => UpdateLoginProgressAction.Create(part).RunAction();
}
