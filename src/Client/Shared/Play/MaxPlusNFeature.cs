/*
 * Ties the bet proposal to the extended login: its field goes out with the request, its settings
 * come from the answer.
 */
namespace Duzu;

public sealed class MaxPlusNFeature : Feature
{
    public override void AddExtendedParams(Dictionary<string, string> form) => MaxPlusNBetController.Instance.AddExtendedLoginParams(form);
    public override void OnExtendedLogin(UserGetExtendedResponse answer) => MaxPlusNBetController.Instance.InitialiseData(answer.dataNode);
}
