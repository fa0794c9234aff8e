/*
 * Posts files to the back end's upload route and checks who may do so and where they end up. Send
 * builds the form from a tool's name and a file's name; the test asks an ordinary back end first,
 * then one started for developers on the same folder.
 */
using System.Net;

namespace Duzu.Backend.Tests;

public sealed class UploadTests : RunningBackend
{
    private async Task<HttpStatusCode> Send(string tool, string name)
    {
        using var form = new MultipartFormDataContent { { new StringContent("a picture"), "file", name }, { new StringContent(tool), "toolName" } };
        return (await http_.PostAsync(host_.Address + "/admin/upload-file", form)).StatusCode;
    }

    [Fact]
    public async Task Only_a_developers_back_end_takes_files_and_keeps_them_in_their_folder()
    {
        Assert.Equal(HttpStatusCode.NotFound, await Send("texts", "a.png"));
        await host_.DisposeAsync();
        host_ = await BackendHost.Start(new(folder_, Ports.Take(), IsForDevelopers: true));
        // The path before a.png is dropped, so the file lands in the tool's folder.
        Assert.Equal(HttpStatusCode.OK, await Send("texts", "../../a.png"));
        Assert.Equal("a picture", File.ReadAllText(Path.Combine(folder_, "uploads", "texts", "a.png")));
        Assert.Equal(HttpStatusCode.BadRequest, await Send("../..", "backend.db"));
        Assert.Equal(HttpStatusCode.BadRequest, (await http_.PostAsync(host_.Address + "/admin/upload-file", new StringContent("no form"))).StatusCode);
    }
}
