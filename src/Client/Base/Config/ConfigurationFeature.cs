/*
 * Passes each login's answer to the configuration controller: OnLogin stores the wanted versions,
 * which OnSettled then compares and fetches.
 */
namespace Duzu;

public sealed class ConfigurationFeature : Feature
{
    public override int LoginOrder => -2;
    public override void OnLogin(UserGetResponse answer) => ConfigurationController.Instance.OnUserGet(answer.user);
    public override void OnSettled(UserGetResponse answer) => ConfigurationController.Instance.CheckAndDownloadConfigurations();
}
