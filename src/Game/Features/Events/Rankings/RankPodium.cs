namespace Vantry.Game;

/// <summary>The first three players on a podium. It is as wide as a <see cref="ScenePage"/>, and is positioned by its lower edge.</summary>
public sealed class RankPodium : UINode
{
    private const float c_Width = 750;
    private const float c_Height = 500;
    private const float c_TitleHeight = 34;
    private const float c_HeadSize = 56;

    // The first player stands highest, and in front of the others.
    private static readonly (int Place, float X, float Y, float Size, string Pose)[] s_Steps =
    [
        (2, 212, 338, 196, ElfBody.Idle),
        (3, 538, 366, 196, ElfBody.Cute),
        (1, 375, 276, 232, AvatarBody.Clap),
    ];

    public RankPodium()
        : base("Podium", c_Width, c_Height) { }

    /// <param name="infos">The places, some of which may be missing or vacant.</param>
    public void Show(IReadOnlyList<RankInfo> infos)
    {
        this.DestroyChildren();
        this.With(new Rays(Theme.Lamp).FromTopLeft(175, 10, 400), new SpriteView(Sprites.Get("Event/Podium"), 1.75f).FromTopLeft(375, 456));
        foreach (var (place, x, y, size, pose) in s_Steps)
        {
            if (infos.ElementAtOrDefault(place - 1) is { UID: > 0 } info && info.Ranking == place)
            {
                var figure = AvatarBody.Create(info.DressIds ?? []);
                figure.SetAnimation(pose, loops: true, 0);
                void ShowCard() => FriendManager.Instance.ShowCard((int)info.UID);
                Add(new Button($"Top{place}").OnClicked(ShowCard).Sized(size * 0.7f, size).StandingAt(x, y))
                    .Add(new FigureView(figure, size, size).AtAnchor(0.5f, 0));
                var plate = Add(Plate(Markup.Escape(info.NickName)).CenteredAt(x, y + 34));
                plate.Add(new PlayerHead(c_HeadSize).Show(info.HeadId, info.HeadFrameId).AtAnchor(0, 0.5f, 12 - c_HeadSize)).Clicked +=
                    ShowCard;
                Add(new TitleSlot(c_TitleHeight).Show(info.EpithetId).CenteredAt(x, y + 34 + c_TitleHeight));
            }
            else
            {
                Add(Ui.Picture("Activity/RankList/Small/rvst_zzpm_bg_1", 84).StandingAt(x, y).Named("NoTopThree"));
                Add(Plate(Texts.Get("UI/RankActivity/NoOne")).CenteredAt(x, y + 34));
            }
        }
    }

    private static Surface Plate(string name) => Ui.Pill("", name, 40);
}
