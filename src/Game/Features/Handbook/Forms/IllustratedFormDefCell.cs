/*
 * Builds a cell that shows a found kind with its picture and name, a due one as a bobbing chest,
 * or an unknown one as question marks. The state is read in the constructor, where found takes
 * precedence over due. For kinds listed in NeedAnimaIDs, Open then plays a chest that bursts as
 * the picture grows.
 */
namespace Vantry.Game;

/// <summary>One kind of a chain: found, with a reward to take, or unknown.</summary>
public sealed class IllustratedFormDefCell : Button
{
    private const float c_BurstTime = 0.35f;

    private readonly UIEntityAnchoring m_Picture = new();

    public IllustratedFormDefCell(int configId, bool isSelected, Action<int> onClick)
        : base(nameof(IllustratedFormDefCell))
    {
        this.Sized(152, 184);
        bool isFound = HandbookPages.IsFound(configId);
        bool isDue = HandbookPages.HasUnclaimedReward(configId);
        var slot = Add(
            new Slot(null, isFound ? (int)GameEntry.ConfigTable.Tables.GetItemQuality(configId) : 0)
            {
                IsPressTarget = false,
                IsUnknown = !isFound && !isDue,
            }
                .Sized(140, 137)
                .AtAnchor(0.5f, 1, 0, -4)
        );
        if (isFound)
        {
            slot.Add(m_Picture.Stretched(14, 14, 14, 14));
            m_Picture.Show(configId);
        }
        else if (isDue)
        {
            slot.With(
                Ui.Glow(150, Theme.Buy).AtAnchor(0.5f, 0.5f),
                Ui.Picture("Common/cctb_3", 78).AtAnchor(0.5f, 0.5f).Bobbing(5),
                new RedDot().AtAnchor(1, 1, 4, 4)
            );
        }

        // This follows the block that puts the picture into the slot, since Open animates that
        // same picture.
        if (IllustratedManager.Instance.NeedAnimaIDs.Contains(configId))
        {
            Open(slot);
        }

        // The form can also select a kind that wasn't found, which gets no tick.
        if (isSelected && isFound)
        {
            slot.Add(Ui.Tick(38).AtAnchor(1, 0, 4, -4));
        }

        string name =
            isFound ? GameEntry.ConfigTable.Tables.GetItemName(configId)
            : isDue ? Texts.Get("UI/Illustrated/New")
            : "???";
        Add(Ui.Text(name, Role.Note, 0.5f).Sized(150, 34).AtAnchor(0.5f, 0, 0, 4));
        Clicked += () =>
        {
            if (isFound || isDue)
            {
                onClick(configId);
            }
        };
    }

    // The chest opens, and the picture jumps out of it.
    private void Open(Slot slot)
    {
        var chest = slot.Add(Ui.Picture("Common/cctb_3", 78).AtAnchor(0.5f, 0.5f));
        chest.ScaleTo(1.7f, c_BurstTime).SetEase(Eases.OutQuad);
        // The fade lasts as long as the growth, so the chest is destroyed when both have run.
        chest.FadeTo(0, c_BurstTime).OnComplete(chest.Destroy);
        m_Picture.LocalScale = Vector3.Zero;
        // The picture starts halfway through the burst, after 0.175 seconds, and reaches full size
        // at 0.625, before the form's 1.2 seconds of opening are over.
        m_Picture.ScaleTo(1, 0.45f).SetEase(Eases.OutBack).SetDelay(c_BurstTime / 2);
    }
}
