namespace Duzu;

/// <summary>What a login says of the trail that players are lent, now and then, as thanks for a purchase.</summary>
public sealed class PayerGratificationLogin
{
    public PayerGratificationData? payerGratification;
}

public sealed class PayerGratificationData
{
    public bool isEligible;
    /// <summary>The trail that the next purchase would bring: its art can be fetched ahead.</summary>
    public string trailId = "";
}

/// <summary>The thanks that came with a purchase, and which of these things are in use already, by kind and id.</summary>
public sealed class PayerGratificationResult
{
    public Engine.JSONNode payerGratificationRewards = Engine.JSONNode.None;
    public Dictionary<string, string>? payerGratificationEquipped;
}
