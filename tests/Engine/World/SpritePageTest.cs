namespace Vantry.Tests.Engine;

public sealed class SpritePageTest
{
    [Fact]
    public void Pictures_fill_a_page_and_never_lie_on_each_other()
    {
        using var page = new SpritePage(512, 1024);
        using var surface = SKSurface.Create(new SKImageInfo(200, 200));
        using var picture = surface.Snapshot();
        var random = new Random(3);
        var whole = new SKRect(0, 0, 512, 1024);
        List<SKRect> places = [];
        while (page.TryPlace(picture, new SKRect(0, 0, random.Next(8, 120), random.Next(8, 120)), out var place))
        {
            Assert.True(whole.Contains(place));
            Assert.DoesNotContain(places, other => other.IntersectsWith(place));
            places.Add(place);
        }
        Assert.InRange(places.Sum(place => place.Width * place.Height), whole.Width * whole.Height * 0.7f, float.MaxValue);
    }
}
