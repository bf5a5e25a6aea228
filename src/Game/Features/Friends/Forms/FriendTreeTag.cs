/*
 * Draws one tag with its picture, text and count, and swings it when the count grows. Init fills
 * the tag and decides whether it swings, AddNum goes through Init with one more note, and DoAnima
 * feeds the angle to Turn.
 */
using GameExpand;

namespace Vantry.Game;

/// <summary>A tag on the tree, with the number of notes that carry it.</summary>
public sealed class FriendTreeTag : Button
{
    private const int c_MaxShownCount = 99;

    private readonly Image m_Picture = new();
    private readonly Text tagText = Ui.Text("", Role.Tiny, 0.5f);
    private readonly Badge numText = new("", Theme.Quality[4]);
    private int m_Count;

    public FriendTreeTag()
        : base(nameof(FriendTreeTag))
    {
        this.Sized(132, 142)
            .With(
                new Surface("Slip", PageSurfaces.Slip, 24).Stretched(),
                m_Picture.Sized(62).AtAnchor(0.5f, 1, 0, -18),
                tagText.Sized(116, 26).AtAnchor(0.5f, 0, 0, 22),
                numText.Sized(48, 30).AtAnchor(1, 1, 10, 2)
            );
    }

    public int ID { get; private set; }

    /// <summary>Positions the tag by its upper end, around which it swings.</summary>
    public void HangAt(Vector2 place)
    {
        this.FromTopLeft(0, 0);
        Pivot = new Vector2(0.5f, 1);
        // The given place counts downwards and the anchored position upwards, so y changes its
        // sign.
        AnchoredPosition = new Vector2(place.X, -place.Y);
    }

    public void Init(EXPRESSION_INFO info)
    {
        // This must be worked out before ID and m_Count are overwritten. A tag that takes on
        // another ID stays still, while 3 notes becoming 4 under the same ID make it swing.
        bool isNews = ID == info.ExpressionId && info.Count > m_Count;
        ID = info.ExpressionId;
        m_Count = info.Count;
        m_Picture.Sprite = Sprites.Get(FriendManager.PictureOfTag(ID));
        tagText.Value = FriendManager.FriendTreeTag(ID);
        numText.Label.Value = m_Count > c_MaxShownCount ? $"{c_MaxShownCount}+" : $"{m_Count}";
        if (isNews)
        {
            DoAnima();
        }
    }

    public void AddNum() => Init(new EXPRESSION_INFO { ExpressionId = ID, Count = m_Count + 1 });

    /// <summary>
    /// Three tweens follow one another and take 1 second in all. Turn multiplies by 10, so the tag
    /// tilts 2 degrees to each side and ends upright.
    /// </summary>
    public void DoAnima() =>
        Scope
            .Tween(0, 0.2f, 0.2f, Turn)
            .OnComplete(() => Scope.Tween(0.2f, -0.2f, 0.5f, Turn).OnComplete(() => Scope.Tween(-0.2f, 0, 0.3f, Turn)));

    private void Turn(float part) => LocalEulerAngles = new Vector3(0, 0, part * 10);
}
