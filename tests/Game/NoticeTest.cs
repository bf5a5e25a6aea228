using System.Net;
using System.Net.Sockets;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class NoticeTest : PlayTest
{
    [Fact]
    public void A_notice_shows_its_own_picture_and_never_that_of_another()
    {
        using var files = new HttpListener();
        using (var free = new TcpListener(IPAddress.Loopback, 0))
        {
            free.Start();
            files.Prefixes.Add($"http://127.0.0.1:{((IPEndPoint)free.LocalEndpoint).Port}/");
        }
        files.Start();
        string address = files.Prefixes.First() + "picture.png";
        Enter();
        var infos = AnnouncementMgr.Instance.AnnouncementInfos;
        infos.Clear();
        infos.Add(new AnnouncementInfo { title = "One", content = "With a picture", url = address });
        infos.Add(new AnnouncementInfo { title = "Two", content = "Without" });
        Hand.Open(UIFormId.AnnouncementForm);
        Answer(files);
        Assert.Equal(40, ((Image)Hand.Get("m_Image")).Picture!.Width);

        Hand.Tap("Two");
        Assert.Null(Vantry.Workbench.Hand.Find("m_Image"));
        Hand.Tap("One");
        Hand.Tap("Two");
        Answer(files);
        Hand.Wait(1);
        Assert.Null(Vantry.Workbench.Hand.Find("m_Image"));
    }

    private void Answer(HttpListener files)
    {
        var request = files.GetContextAsync();
        Hand.WaitFor("the request", () => request.IsCompleted);
        using var picture = SKImage.Create(new SKImageInfo(40, 30));
        using var file = picture.Encode(SKEncodedImageFormat.Png, 100);
        request.Result.Response.Close(file.ToArray(), true);
    }
}
