/*
 * Lets a player collect one prize, once. Login sends the saved info along, and the collect route
 * checks it, marks it and answers with the new one.
 */
namespace Duzu.Backend.Example;

public sealed class ExampleState : PlayerState
{
    public ExampleInfo info = new();
}

public sealed class ExampleFeature(PlayerStates states, Grants grants, ContentFiles content) : Feature
{
    private sealed record Settings(Reward Prize);

    private readonly Content<Settings> settings_ = content.Open<Settings>("example");

    public override void Map(Routes routes) => routes.Change("/example/collect", Collect);

    public override void OnLogin(ApiCall call, JSONNode user) => user["exampleInfo"] = Records.ToNode(states.Read<ExampleState>(call.Pid).info);

    private ExampleInfo Collect(ApiCall call)
    {
        var state = states.Read<ExampleState>(call.Pid);
        if (state.info.isCollected) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        state.info.isCollected = true;
        // Saved before the prize is given, so that a later call stops at the check above.
        states.Save(state);
        grants.Give(call, "example", settings_.Always.Prize);
        return state.info;
    }
}
