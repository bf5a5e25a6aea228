/*
 * Runs the feast table: the config ids of guests wait in a queue, and for each one a guest walks
 * in, plays an animation at the seat and walks out. ReceivingLheClient fills the queue and
 * TryInvite takes from it; Leave frees the seat and calls TryInvite again, so three queued guests
 * follow each other without further calls. The restaurant entity does the walking and reports back
 * through callbacks. The number of remaining feasts stays hidden while a guest is on the map.
 */
namespace Vantry.Game;

/// <summary>The table inside the restaurant, where feasts are given. Their remaining number shows above it.</summary>
public sealed class RestaurantBuildItemEntityBox
{
    private static readonly Vector2[] s_MovePath = [new(0.3f, -0.9f), new(0.3f, 0.8f)];
    private static readonly Vector2 s_NumberOffset = new(0, 7);

    private readonly EntityWidget<UINumberEntity> m_UINumber = new();
    private readonly RestaurantBuildItemEntity m_RestaurantEntity;
    private readonly Node m_Node;

    // The guests who wait until the seat is free, and those who are on the map.
    private readonly Queue<int> m_ExpectedClients = [];
    private readonly List<int> m_ClientEntityIds = [];
    /// <summary>
    /// Set from the invitation until the guest gets up. His id stays in m_ClientEntityIds longer,
    /// until he has walked off, so two ids can be listed while one seat is taken.
    /// </summary>
    private bool m_IsTaken;
    private int m_Number;

    public RestaurantBuildItemEntityBox(RestaurantBuildItemEntity restaurant, Node node)
    {
        m_RestaurantEntity = restaurant;
        m_Node = node;
        node.Add(new SpriteNode(Sprites.Get("House/600003/feast")) { Order = 1, LocalPosition = new Vector3(0.3f, 0.2f, 0) });
    }

    private bool IsServing => m_ClientEntityIds.Count > 0;

    /// <summary>Shows how many feasts are left, unless a guest is eating.</summary>
    public void RefreshFeastNumUI(int num)
    {
        if (num == 0 || IsServing || !m_RestaurantEntity.CanShowEntityUI)
        {
            HideFeastNumUI(false);
        }
        else if (m_UINumber.Entity is { } widget)
        {
            if (num != m_Number)
            {
                widget.UpdateCount(num);
            }
        }
        else if (!m_UINumber.IsLoading)
        {
            m_UINumber.Show(
                "EntityUI/UINumber_Feast",
                id => new UINumberEntityData(
                    id,
                    m_RestaurantEntity.Node.LocalPosition,
                    s_NumberOffset,
                    m_RestaurantEntity.SortingGroup.Layer,
                    9
                )
                {
                    Number = num,
                }
            );
        }

        m_Number = num;
    }

    public void HideFeastNumUI(bool isShutdown) => m_UINumber.Hide(isShutdown);

    /// <summary>
    /// Without feast orders the number is 0, which hides the widget. Otherwise reading
    /// RemainingFeastNum also adds the feasts recovered since the last read.
    /// </summary>
    public void RefreshEntityUI() =>
        RefreshFeastNumUI(
            m_RestaurantEntity.RestaurantBuild.RestaurantInfo is { FeastOrders.Count: > 0 } info ? info.RemainingFeastNum : 0
        );

    public void UpdateUILayer() => m_UINumber.Entity?.UpdateLayer(m_RestaurantEntity.SortingGroup);

    /// <summary>Lets a guest come in, eat and leave. The next guest waits until this one gets up.</summary>
    public void ReceivingLheClient(int elfConfigId)
    {
        if (elfConfigId != 0)
        {
            m_ExpectedClients.Enqueue(elfConfigId);
            TryInvite();
        }
    }

    public void OnClick()
    {
        if (IsServing)
        {
            TipsForm.ShowMessage(Texts.Get("UI/Feast/OnServingTip"));
        }
        else
        {
            EntranceMgr.Instance.OpenUIForm(GameFunctionType.Feast);
        }
    }

    public void OnHide(bool isShutdown)
    {
        m_ClientEntityIds.ForEach(id => GameEntry.Entity.TryHideEntity(id, null, isShutdown));
        m_ClientEntityIds.Clear();
        m_ExpectedClients.Clear();
        m_IsTaken = false;
        HideFeastNumUI(isShutdown);
    }

    private void TryInvite()
    {
        if (m_IsTaken || !m_ExpectedClients.TryDequeue(out int elfConfigId))
        {
            return;
        }

        m_IsTaken = true;
        HideFeastNumUI(false);
        ReataurantBuildWorkElfEntity? guest = null;
        m_ClientEntityIds.Add(
            m_RestaurantEntity.PlayClientSeatingAnim(
                elfConfigId,
                m_Node,
                s_MovePath,
                null,
                elf => guest = elf,
                () => guest!.Play(ElfBody.Gather, () => Leave(guest)),
                m_RestaurantEntity.Aisle
            )
        );
    }

    private void Leave(ReataurantBuildWorkElfEntity guest)
    {
        // The seat must be free before TryInvite, which returns at once while m_IsTaken is set.
        // The next guest can then start on the way in while this one walks out.
        m_IsTaken = false;
        TryInvite();
        int id = guest.Id;
        m_RestaurantEntity.PlayClientDepartingAnim(
            guest,
            s_MovePath,
            () =>
            {
                // The id has to go first, because RefreshEntityUI keeps the number hidden as long
                // as the list holds an id. If the next guest is already on the map, the number
                // waits for him too.
                m_ClientEntityIds.Remove(id);
                GameEntry.Entity.TryHideEntity(id);
                RefreshEntityUI();
            },
            m_RestaurantEntity.Aisle
        );
    }
}
