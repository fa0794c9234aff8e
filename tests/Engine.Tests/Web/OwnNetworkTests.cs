/*
 * Checks that OwnNetwork sends outside addresses through the given proxy and reaches loopback,
 * private, link-local, single-word and .local hosts directly, and that the program has it as its
 * default proxy.
 */
using System.Net;

namespace Engine.Tests;

public sealed class OwnNetworkTests
{
    [Theory]
    [InlineData("http://127.0.0.1:5190/user", false)]
    [InlineData("ws://localhost:5190/game", false)]
    [InlineData("http://[::1]:5190", false)]
    [InlineData("http://192.168.1.20:5190", false)]
    [InlineData("http://172.31.0.2", false)]
    [InlineData("http://[fe80::1]", false)]
    [InlineData("http://[::ffff:10.0.0.1]", false)]
    [InlineData("http://annas-laptop:5190", false)]
    [InlineData("http://annas-laptop.local:5190", false)]
    [InlineData("https://tokkara.example", true)]
    [InlineData("http://172.32.0.2", true)]
    [InlineData("wss://8.8.8.8", true)]
    [InlineData("https://[2001:db8::1]", true)]
    public void Only_what_is_outside_is_asked_for_through_a_proxy(string address, bool goesThrough)
    {
        var network = new OwnNetwork(new WebProxy("http://proxy.example:8080"));
        Assert.Equal((goesThrough, !goesThrough), (network.GetProxy(new(address)) != null, network.IsBypassed(new(address))));
        // It's what all of the program goes by.
        Assert.IsType<OwnNetwork>(HttpClient.DefaultProxy);
    }
}
